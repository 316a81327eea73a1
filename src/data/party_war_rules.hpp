#pragma once

#include "config/tables.hpp"
#include "core/time_utils.hpp"

// The calendar of the guild war, the same in every week: sign-up, then one round after the other. Client and
// server read it off the clock.

struct WarStatus {
    enum Phase { signUp = 1, over = 14 };

    int phase = over;  // an id of ConfigTongFightTime
    Seconds left = 0;
};
WarStatus getWarStatus(const ConfigTongFightTime& phases, Seconds now);
// Whether a server line has the war at all: the second one got it later.
bool isWarOpen(int serverId, Seconds now);
