#pragma once

#include "data/active_data.hpp"
#include "server/world.hpp"

struct ActiveRow;

// What runs today: the dated activities of the table, the bubble event, and one doubling or discount each
// day.
std::vector<ActiveEntry> activities(const World& world);
bool isRunning(const World& world, ServerActive active);
bool isRunning(const World& world, const ActiveRow& activity);
