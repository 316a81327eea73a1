#pragma once

#include "data/active_data.hpp"
#include "server/world.hpp"

struct ActiveRow;

// What runs today: festivals, the other dated activities of the table, the bubble event, and one doubling or
// discount each day.
std::vector<ActiveEntry> activities(const World& world);
bool isRunning(const World& world, ServerActive active);
bool isRunning(const World& world, const ActiveRow& activity);
// The page that tells of them. Its sections are parted by empty lines. One that begins with "@13 " is there
// while the activity of type 13 runs, and has its dates in place of "&".
std::string activityPage(const World& world, std::string_view text);

// The packs of a festival that has ended since the player was last here wait for its return. Those that he
// has paid for are his.
void forgetFestivals(World& world, Player& player);
