#pragma once

#include <functional>
#include <iterator>
#include <utility>
#include <vector>

#include "core/random.hpp"

// One of the entries, each as often as its weight says: a field or a function of it. None when all weigh
// nothing.
template <class Entries, class Weight>
auto draw(Random& random, const Entries& entries, Weight weight) -> decltype(std::data(entries)) {
    int all = 0;
    for (const auto& entry : entries) all += std::invoke(weight, entry);
    int drawn = all > 0 ? random.between(1, all) : 0;
    for (const auto& entry : entries)
        if (drawn > 0 && (drawn -= std::invoke(weight, entry)) <= 0) return &entry;
    return nullptr;
}
template <class Entry>
const Entry* draw(Random& random, const std::vector<Entry>& entries) {
    return draw(random, entries, &Entry::weight);
}

// Brings a list into random order.
template <class Entry>
void shuffle(Random& random, std::vector<Entry>& list) {
    for (size_t i = list.size(); i > 1; --i)
        std::swap(list[i - 1], list[size_t(random.between(0, int(i) - 1))]);
}
