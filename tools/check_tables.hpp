#pragma once

#include "config/tables.hpp"
#include "server/server_tables.hpp"

// What reading one table cannot tell: whether the tables fit each other, and whether their pictures exist.
void checkTables(const Tables& tables, const ServerTables& server, const Files& files, TableFaults& faults);
