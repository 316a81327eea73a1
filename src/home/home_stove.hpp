#pragma once

#include "shell/session.hpp"
#include "shell/stove.hpp"

// The player's own furnace: a tap opens it, or takes the pills that are done.
class HomeStove : public Stove {
public:
    explicit HomeStove(Session& session);

    // Follows the clock: what burns gets done. Nobody is reminded of a fire that is out.
    void update();

private:
    State stateNow() const;
    void open();
    void collect();

    Session& session;
    State seen = empty;
};
