#pragma once

#include <array>

#include "config/config_equipment.hpp"
#include "data/player_data.hpp"

// What the forge and the weapon's fire take and bring. The client shows it, the server does it.

namespace ForgeRules {
inline constexpr size_t mostHelpers = 5;
inline constexpr int percentOfHelper = 5;  // that each adds to the chance
}  // namespace ForgeRules

// What feeds the weapon: swords and staffs take spirits of their own.
struct Spirit {
    int forMen, forWomen;  // items
    int chance;            // percent in which the weapon grows
    int ArmRow::*exp;      // what one brings on average

    int item(bool isMale) const { return isMale ? forMen : forWomen; }
};
// White, blue and violet.
inline constexpr std::array spirits = {Spirit{10024, 10027, 5, &ArmRow::white},
                                       Spirit{10025, 10028, 25, &ArmRow::blue},
                                       Spirit{10026, 10029, 75, &ArmRow::violet}};

// None for anything else, and for the spirits of the other sex.
const Spirit* getSpirit(int item, bool isMale);
// With what the player's rank and equipment add.
int getGrowChance(const Spirit& spirit, const PlayerData& player, const ConfigWash& wash);
