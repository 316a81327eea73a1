#pragma once

#include <algorithm>
#include <vector>

// Rows of ConfigDrop that hold what every stage drops on top, each thing with a chance of its own.
inline constexpr int everyStoryStage = 8888, everyBoss = 9999;
// Only drops while the festival's exchange takes it.
inline constexpr int festivalItem = 10311;

// Puts a thing to others of its kind.
template <class Drop>
void addDrop(std::vector<Drop>& drops, const Drop& found) {
    const auto same = std::find_if(drops.begin(), drops.end(),
                                   [&](const Drop& drop) { return drop.itemId == found.itemId; });
    if (same == drops.end())
        drops.push_back(found);
    else
        same->amount += found.amount;
}
