#pragma once

#include "server/world.hpp"

// Fills a new world with its residents, from the first steps to the last realm: figures to meet, fight, visit
// and befriend. Does nothing in a world that has them.
void seedWorld(World& world);

// What a new player finds: friends, requests, messages, invitations, a gift.
void welcome(World& world, Player& player);
