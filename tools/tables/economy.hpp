#pragma once

#include <string>

#include "config/tables.hpp"
#include "server/server_tables.hpp"

// The first three weeks of a player who comes three times a day and pays nothing, worked out from the tables
// with average luck: a Markdown table of the days that matter.
std::string economyReport(const Tables& tables, const ServerTables& server);
