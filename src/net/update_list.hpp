#pragma once

#include <string>
#include <string_view>
#include <vector>

// One version of the game's resources on the update server.
struct UpdateEntry {
    std::string verName;
    int version = 0;
    std::string resName;      // the package, below the package base
    std::string size;         // as it is shown
    std::string description;  // only when the store must install it; "&" stands for a line break
};

// The list has a line for each version: verName#version#resName#size#date#description. A line that doesn't
// end yet, or has no version, is skipped.
std::vector<UpdateEntry> parseUpdateList(std::string_view text);

// The description of the first entry that has one; empty when none has.
std::string checkImportantUpdate(const std::vector<UpdateEntry>& entries);
