#pragma once

#include "reward/tip_card.hpp"
#include "shell/reward.hpp"

// What the player got for telling others about the game: silver or ingots.
class TipShare : public TipCard {
public:
    TipShare(Session& session, const Reward& reward);
};
