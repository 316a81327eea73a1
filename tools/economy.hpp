#pragma once

#include <map>
#include <string>

#include "config/tables.hpp"
#include "data/player_data.hpp"
#include "server/server_tables.hpp"

constexpr int levelCap = 90;

// The first year of a player who comes three times a day and pays nothing, worked out from the tables
// with average luck: a Markdown table of the days that matter.
std::string economyReport(const Tables& tables, const ServerTables& server);

// How hard each floor and boss is for such players, with poor, usual and good pets, when they first meet it.
std::string climbReport(const Tables& tables, const ServerTables& server);

// Such a player, one of many lucks, in the evening of each day of his first year.
std::map<int, PlayerData> usualYear(const Tables& tables, const ServerTables& server, int luck);

// And as he goes into his first fight at each level.
std::map<int, PlayerData> usualPlayer(const Tables& tables, const ServerTables& server, int luck,
                                      int toLevel);
