#pragma once

#include "core/random.hpp"
#include "engine/ui/image.hpp"
#include "shell/session.hpp"

// The festival's guest: while it is due, one of three monsters stands in the home. Who taps it fights it.
class FestivalCreature : public Node {
public:
    explicit FestivalCreature(Session& session) : session(session) {}

    // Lets it come or go, as the player's record says.
    void updateDoanngo();

private:
    void onWormClick(int monster);
    void doanngoFight(int monster);

    Session& session;
    Random random;
    std::weak_ptr<Node> worm_btn;
};
