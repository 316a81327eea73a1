#pragma once

#include "reward/tip_card.hpp"
#include "shell/reward.hpp"

// What merging two pets has brought besides the pet.
class TipMix : public TipCard {
public:
    TipMix(Session& session, const Reward& reward);
};
