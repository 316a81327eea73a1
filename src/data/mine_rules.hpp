#pragma once

#include "config/tables.hpp"
#include "data/player_data.hpp"

// How far a mineral is dug out, in percent. Helpers make it faster; work ends with the slot's rent.
double getMineralFinishedPercent(const MineSlot& slot, const ConfigCoal& minerals, Seconds now);
// The first of the player's slots whose mineral is ready to be taken.
std::optional<int> haveMineralFinished(const PlayerData& player, const ConfigCoal& minerals, Seconds now);
