#pragma once

#include <string>

// What the arena allows a day, and what more of it costs in ingots.
namespace Arena {
inline constexpr int winsADay = 10;
inline constexpr int freeChanges = 3;  // of the opponents
inline constexpr int changeCost = 5;
}  // namespace Arena

// An opponent in the arena, as he is seen before the fight.
struct PvpRole {
    std::string playerId;
    std::string name;
    int sex = 0;
    int level = 0;
    int dressId = 0;
    int img = 0;

    static void fields(auto&& field) {
        field("playerId", &PvpRole::playerId);
        field("name", &PvpRole::name);
        field("sex", &PvpRole::sex);
        field("level", &PvpRole::level);
        field("dressId", &PvpRole::dressId);
        field("img", &PvpRole::img);
    }
};
