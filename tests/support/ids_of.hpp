#pragma once

#include <vector>

// The ids of records that stand behind pointers.
inline std::vector<int> idsOf(const auto& records) {
    std::vector<int> ids;
    for (const auto* record : records) ids.push_back(record->id);
    return ids;
}
