#pragma once

#include "config/table.hpp"

class Files;

// Reads a table from the first file of that name that has no fault; what was wrong with the others is
// reported.
void loadTable(const Files& files, const std::string& file, AnyTable& table, TableFaults& faults);
