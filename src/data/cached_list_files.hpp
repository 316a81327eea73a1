#pragma once

#include "core/record_json.hpp"
#include "data/cached_list.hpp"

// For the sources that save and read lists: JSON in every header would slow the whole build down.

template <Record Entry>
void saveList(const PlayerFiles& files, const std::string& name, const std::vector<Entry>& entries) {
    files.saveData(name, writeValue(entries));
}

template <Record Entry>
std::vector<Entry> readList(const PlayerFiles& files, const std::string& name) {
    return listFrom<Entry>(files.readData(name));
}
