#pragma once

#include "shell/base_ui.hpp"
#include "visit/neighbour.hpp"

// What a visitor does with the owner of a home or takes from him, and the ways to the next homes.
class VisitSide : public BaseUI {
public:
    VisitSide(Session& session, std::shared_ptr<OtherPlayer> player,
              const std::function<void(Neighbour)>& go);

private:
    void refresh();
    void updateRobState();
    void addFriend();

    const std::shared_ptr<OtherPlayer> player;
};
