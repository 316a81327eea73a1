#include "data/fight/battle_data.hpp"

#include <algorithm>
#include <utility>

const Fighter* BattleData::getPlayerById(int id) const {
    const auto found =
        std::find_if(fighters.begin(), fighters.end(), [=](const Fighter& one) { return one.id == id; });
    return found == fighters.end() ? nullptr : &*found;
}

Fighter* BattleData::getPlayerById(int id) {
    return const_cast<Fighter*>(std::as_const(*this).getPlayerById(id));
}

const Fighter* BattleData::getPlayerBySide(int side, int pos) const {
    const auto found = std::find_if(fighters.begin(), fighters.end(),
                                    [=](const Fighter& one) { return one.side == side && one.pos == pos; });
    return found == fighters.end() ? nullptr : &*found;
}

bool BattleData::stands(int side) const {
    return std::any_of(fighters.begin(), fighters.end(),
                       [=](const Fighter& one) { return one.side == side && one.alive(); });
}

FightAttack Fight::doSkip() {
    FightAttack last;
    while (auto attack = getNextRoundData()) last = std::move(*attack);
    return last;
}
