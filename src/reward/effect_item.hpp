#pragma once

#include "reward/tip_card.hpp"

// The card of a newly forged piece of equipment.
class EffectItem : public TipCard {
public:
    // `itemId` is that of the piece in the bag, not of its kind.
    EffectItem(Session& session, int itemId);

private:
    void showAttribute(const ItemRow& row);
};
