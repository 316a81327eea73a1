#pragma once

#include "shell/base_ui.hpp"

// What a visitor does with the owner of a home or takes from him, and the signs to the next homes.
class VisitSide : public BaseUI {
public:
    VisitSide(Session& session, std::shared_ptr<OtherPlayer> player);

private:
    void refresh();
    void updateRobState();
    void addFriend();

    const std::shared_ptr<OtherPlayer> player;
};
