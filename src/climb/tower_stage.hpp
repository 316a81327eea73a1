#pragma once

#include <optional>
#include <string>

#include "climb/tower.hpp"

class Session;
struct PlayerData;

// A stage of either tower, as its table has it.
struct TowerStage {
    std::string name;
    int needLevel = 0;
    int level = 0;    // gives its drops
    int monster = 0;  // that stands for it on the map
};

// None above the top of the tower.
std::optional<TowerStage> stageOf(const Session& session, int tower, int number);
// The highest one that the player has cleared.
int clearedStage(const PlayerData& player, int tower);
