#pragma once

#include <functional>

#include "config/tables.hpp"
#include "core/random.hpp"
#include "data/fight/battle_data.hpp"

// Chance: a whole number from first to last, both included.
using Draw = std::function<int(int first, int last)>;
inline Draw drawFrom(Random& random) {
    return [&random](int first, int last) { return random.between(first, last); };
}

// A fight that is worked out here, turn by turn. The client plays it live, the server writes it down.
//
//     FightRules fight(storyBattle(player, stage, tables, now), tables, drawFrom(random));
class FightRules final : public Fight {
public:
    // Who gets up after that many turns is tired enough to count as beaten.
    static constexpr int mostTurns = 10000;

    FightRules(BattleData data, const Tables& tables, Draw draw);

    std::optional<FightAttack> getNextRoundData() override;
    int winner() const override;

    // The own player casts this skill of ConfigSkill in his next turn, and pays its anger now; with too
    // little of it nothing happens. False when an earlier one still waits.
    bool setCastSkill(int skill);

private:
    struct Blow;

    void preWar(FightAttack& first);
    Fighter* nextFighter();
    int chooseSkill(Fighter& player);
    void getTargets(Fighter& actor, FightAttack& attack);
    void strikeAsPlayer(Fighter& actor, Fighter& target, const Blow& blow, FightAttack& attack);
    void strikeAsPet(Fighter& actor, Fighter& target, double hurt, FightAttack& attack);
    void hit(Fighter& actor, Fighter& target, FightTarget& record, int luck);
    void fall(Fighter& target, FightTarget& record);

    const Tables& tables;
    Draw draw;
    size_t roundIndex = 0;  // in the fighters, who are sorted by speed
    int turns = 0;
    int waitingSkill = 0;
};
