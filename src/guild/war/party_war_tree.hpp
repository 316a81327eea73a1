#pragma once

#include <array>

#include "data/party_war_rules.hpp"
#include "engine/scene/node.hpp"

class Session;

// Eight guilds and the three rounds between them. A place may be empty.
using WarBranch = std::array<const WarGuild*, 8>;

// The guilds from positions 8 x `page` + 1 on, and the best of each four.
WarBranch getBranch(const std::vector<WarGuild>& guilds, int page);
WarBranch getLastEight(const std::vector<WarGuild>& guilds);

// Fills "war_tree". `firstIndex` is the knockout round, from 1, in which neighbours meet.
void showWarTree(Session& session, Node& tree, const WarBranch& guilds, int firstIndex);
