#pragma once

#include <numeric>
#include <vector>

#include "core/random.hpp"

// One of the entries, each as often as its `weight` says. None when all weigh nothing.
template <class Entry>
const Entry* draw(Random& random, const std::vector<Entry>& entries) {
    const int all = std::accumulate(entries.begin(), entries.end(), 0,
                                    [](int sum, const Entry& entry) { return sum + entry.weight; });
    int drawn = all > 0 ? random.between(1, all) : 0;
    for (const Entry& entry : entries)
        if (drawn > 0 && (drawn -= entry.weight) <= 0) return &entry;
    return nullptr;
}
