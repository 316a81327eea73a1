#pragma once

#include "support/test_server.hpp"

// Everybody beats this player.
inline void weaken(Player& player) {
    PlayerData& data = player.data;
    data.level = data.armLevel = 1;
    data.realm = data.pulseId = data.armGrow = 0;
    data.skills.clear();
    player.items.clear();
    player.pets.clear();
}
