#pragma once

#include "reward/tip_card.hpp"

// The card of a pet that has taken over another one's stars.
class EffectPetStar : public TipCard {
public:
    EffectPetStar(Session& session, int petId);
};
