#pragma once

#include <functional>
#include <vector>

#include "core/time_utils.hpp"

class Player;
class World;

// Whom a player meets: in the arena, over furnaces, mines and seals, in practice and on his way from home to
// home. They are about his equals, compared by how both would fight with their pets, and every second one can
// be beaten. For a while they stay the same.
struct Peers {
    struct Peer {
        int id;         // the player's number
        double chance;  // to beat him
    };
    std::vector<Peer> all;  // by their numbers
    int level = 0;          // that the player had then
    Seconds since = 0;
};
const std::vector<Peers::Peer>& peersOf(World& world, Player& self);

// Up to so many of them whom `suits` accepts, in random order, and as many that can be beaten as others if
// there are enough.
std::vector<const Player*> somePeers(World& world, Player& self, size_t most,
                                     const std::function<bool(const Player&)>& suits = {});
// The one of them who falls first of all.
const Player* easiestPeer(World& world, Player& self, const std::function<bool(const Player&)>& suits = {});
