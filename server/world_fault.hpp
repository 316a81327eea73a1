#pragma once

#include <stdexcept>

// Why the file that holds a world can't be used. Each kind has the text "World_" and its number.
struct WorldFault : std::runtime_error {
    enum Kind { other = 1, inUse, damaged, noRights, diskFull, newer, lost };

    WorldFault(Kind kind, const std::string& reason) : std::runtime_error(reason), kind(kind) {}

    Kind kind;
};
