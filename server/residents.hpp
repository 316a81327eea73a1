#pragma once

#include "server/world.hpp"

struct ResidentRow;

constexpr int usualGrowth = 5;  // of a weapon from one level to the next

// The residents: players without an account who keep the world alive, from the first steps to the last realm.
// They are there to meet, fight, visit and befriend.

// The id under which a resident plays.
std::string residentId(const ResidentRow& row);
// Nobody else gets such an id.
bool isResidentId(const std::string& playerId);
// Nobody, where he is there already or a player has all names that suit him.
Player* createResident(World& world, const ResidentRow& row);

// Fills a new world with them. Does nothing in a world that has them.
void seedWorld(World& world);
// What a new player finds: friends, requests, messages, invitations, a gift.
void welcome(World& world, Player& player);

// A resident's new day: what he has gained.
void settle(World& world, Player& resident);
// He looks after his practice, mine and furnace: what is done ends, and something new begins.
void tendHome(World& world, Player& resident);
