#pragma once

#include "guild/party_base_ui.hpp"

// What a guild has at its new level, in the light of something gained.
void showPartyGains(Session& session, int level);

// What the guild's next level takes and brings.
class PartyUpgradeUI : public PartyDialog {
public:
    explicit PartyUpgradeUI(Session& session);

private:
    void show();
    bool mayRise() const;
    void rise();
    void celebrate();
};
