#pragma once

#include <vector>

#include "data/player_data.hpp"
#include "engine/scene/node.hpp"

// A festival's blessing that brings more silver or experience: what it is and by how much. None when it has
// ended.
NodeRef createBuffCell(const Buff& buff, Seconds now);
// Whether any of them still works.
bool haveDoanngoBuff(const std::vector<Buff>& buffs, Seconds now);
