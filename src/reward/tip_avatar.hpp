#pragma once

#include "reward/tip_card.hpp"

// A player's picture, enlarged.
class TipAvatar : public TipCard {
public:
    // `number` tells which of the player's pictures.
    TipAvatar(Session& session, const std::string& playerId, int number, int sex);
};
