#pragma once

#include "server/world.hpp"

// What residents do for guilds.

// Founds their own, in a world that has none yet, and brings all who may join one.
void foundResidentParties(World& world);
// For a player who is there: they take him in, or ask to join his guild, and look after it.
void livePartyLife(World& world, Player& player);
