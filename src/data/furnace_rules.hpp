#pragma once

#include "data/player_data.hpp"

// The fire in the furnace. It burns five points a second, and one more for each servant who tends it.

inline constexpr int ownFire = 5;

int countServants(const PlayerData& player);
// The first seat for a new servant; none when all are taken.
const Seat* getFreeSeat(const PlayerData& player);
// The fire that is left; at 0 the pills are done.
Seconds getRemainPower(const PlayerData& player, Seconds now);

// Notes what is left. To be called before a servant comes or goes: what has burnt, burnt without him, or with
// him.
void foldFire(PlayerData& player, Seconds now);
// The furnace is cold, and all seats are free.
void clearFurnace(PlayerData& player);
