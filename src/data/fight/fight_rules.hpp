#pragma once

#include <functional>
#include <utility>

#include "config/tables.hpp"
#include "core/random.hpp"
#include "data/fight/battle_data.hpp"

struct SkillRow;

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
    // A fight that heals faster than it hurts counts as lost after so many turns.
    static constexpr int mostTurns = 10000;

    FightRules(BattleData data, const Tables& tables, Draw draw);

    std::optional<FightAttack> getNextRoundData() override;
    int winner() const override;

    // The own player casts this skill of ConfigSkill in the next turn, and pays its anger now; with too
    // little of it nothing happens. False when an earlier one still waits.
    bool setCastSkill(int skill);

private:
    void preWar(std::vector<FightEffect>& effects);
    Fighter* nextFighter();
    const SkillRow* chooseSkill(Fighter& player);
    double rollHurt(const Fighter& actor);
    void actAsPlayer(Fighter& actor, const SkillRow* skill, FightAttack& attack);
    void actAsPet(Fighter& actor, FightAttack& attack);
    void hit(Fighter& actor, Fighter& target, FightTarget& record, bool isLucky);
    void fall(Fighter& target, FightTarget& record);

    Fighter* fighterAt(int side, int pos);
    // Calls `use` with the row of each pet skill of a fighter.
    void eachSkill(const Fighter& fighter, auto use) const;

    const Tables& tables;
    Draw draw;
    size_t roundIndex = 0;  // the next one to act, by speed
    int turns = 0;
    double addAttack = 0;  // of the present turn, from buffs
    int waitingSkill = 0;
};
