#include "config/load_table.hpp"

#include "core/files.hpp"

void loadTable(const Files& files, const std::string& file, AnyTable& table, TableFaults& faults) {
    bool found = false;
    files.readUntil(file, [&](const std::string& text, const std::string& path) {
        found = true;
        return table.read(text, path, faults);
    });
    if (!found) faults.push_back({file, 0, "", "", "there is no such file"});
}
