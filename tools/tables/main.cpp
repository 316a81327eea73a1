#include <fmt/format.h>

#include <filesystem>
#include <string_view>

#include "check.hpp"
#include "config/check_texts.hpp"
#include "core/files.hpp"

// Works on the tables of the project in the current folder.
int main(int count, char** words) {
    const std::string_view command = count == 2 ? words[1] : "";
    if (command != "check") {
        fmt::print("tables check     reports every fault in the tables\n");
        return 2;
    }
    const Files files(std::filesystem::current_path(), {});
    TableFaults faults;
    const Tables tables(files, faults);
    const ServerTables server(files, faults);
    checkTables(tables, server, files, faults);
    checkTexts(tables.language, "src", faults);
    for (const TableFault& fault : faults) fmt::print("{}\n", fault.text());
    fmt::print("{} faults\n", faults.size());
    return faults.empty() ? 0 : 1;
}
