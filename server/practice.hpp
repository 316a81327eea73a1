#pragma once

#include "server/world.hpp"

// What a practice yields, and what others take from it.

// So long a practice of a player of this level.
double practiceExp(const World& world, int level, Seconds length);
// What the seal that lies on the player has taken from the running practice until now.
double takenBySeal(const World& world, const Player& sealed);
// Tells a player what he gets of his captives' practices.
void noteTaking(World& world, Player& holder);
// Practice or seal end: what was taken is his who has sealed the player, and waits on the seat.
void endTaking(World& world, Player& sealed);
