#pragma once

#include <string>

#include "core/random.hpp"
#include "server/world.hpp"

// A life for a new player: how far he has come, and a full bag.
std::string giveCareer(World& world, Player& player, Random& random);

// Changes the player on the server behind the client's back, as other players, another device and time do.
// Tells what it was.
std::string makeMischief(World& world, Player& player, Random& random);
