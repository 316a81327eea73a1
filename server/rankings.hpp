#pragma once

#include "data/person.hpp"
#include "server/world.hpp"

// The best players of the world.

enum RankingOrder { byLevel = 1, byCharm };

// The rankings are drawn up anew every ten minutes; this is the number of the present ones.
inline std::int64_t rankingEdition(const World& world) { return std::int64_t(world.now()) / 600; }

// The present ranking, the best one first.
const std::vector<Person>& bestPlayers(World& world, RankingOrder order);
