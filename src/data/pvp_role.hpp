#pragma once

#include <string>

// An opponent in the arena, as he is seen before the fight.
struct PvpRole {
    std::string playerId;
    std::string name;
    int sex = 0;
    int level = 0;
    int dressId = 0;

    static void fields(auto&& field) {
        field("playerId", &PvpRole::playerId);
        field("name", &PvpRole::name);
        field("sex", &PvpRole::sex);
        field("level", &PvpRole::level);
        field("dressId", &PvpRole::dressId);
    }
};
