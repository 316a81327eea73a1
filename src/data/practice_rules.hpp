#pragma once

#include "config/tables.hpp"
#include "data/player_data.hpp"

// How far a practice has come.
struct PracticeClock {
    static constexpr Seconds rewardStep = 4 * 3600;

    Seconds length = 0;
    Seconds passed = 0;  // never more than its length
    bool isOver = false;

    Seconds left() const { return length - passed; }
    int hours() const { return int(length / 3600); }
    // What it brings at the level cap, in place of experience: one thing for each full step.
    int rewards() const { return int(passed / rewardStep); }
};
PracticeClock getPracticeClock(const PlayerData& player, const ConfigSuck& kinds, Seconds now);
