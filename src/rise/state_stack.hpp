#pragma once

#include "rise/way_tab.hpp"

// The eight realms, from the valley up to the palace. Pills fill the next pearl, if level and meridians
// allow.
class StateStack : public WayTab {
public:
    explicit StateStack(Session& session);

    int first() const override { return next(); }
    void update() override;

private:
    int opened() const override { return session.model.playerData.realm; }
    // What a realm asks for, besides its pill.
    Price conditions(const RealmRow& row) const;
    void showPearls();
    void showNeeds(const RealmRow& row);
    void upgrade();
    void playRise(int realm, std::function<void()> then);

    Button& upgradeBtn = widget<Button>("upgradeBtn");
};
