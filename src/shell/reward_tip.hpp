#pragma once

#include "shell/reward.hpp"

// Lets what the player has got fly from the middle of the screen into the bag, one after the other.
void flyRewards(const Session& session, const std::vector<Reward>& rewards);
