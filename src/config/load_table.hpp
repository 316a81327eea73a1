#pragma once

#include "config/table.hpp"
#include "core/files.hpp"

// Reads a table from the first file of that name that has no fault; what was wrong with the others is
// reported.
template <class ConfigTable>
void loadTable(const Files& files, const std::string& file, ConfigTable& table, TableFaults& faults) {
    bool found = false;
    files.readUntil(file, [&](const std::string& text, const std::filesystem::path& path) {
        found = true;
        table = ConfigTable();
        return table.read(text, path.string(), faults);
    });
    if (!found) faults.push_back({file, 0, "", "", "there is no such file"});
}
