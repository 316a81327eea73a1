#include "data/fight/fight_rules.hpp"

#include <algorithm>
#include <cmath>

#include "config/config_pet.hpp"
#include "config/config_progress.hpp"
#include "data/game_const.hpp"

using namespace GameConst;

// Whom a fighter tries to strike, one after the other.
static const std::array<int, 3>& columnsOf(const Fighter& fighter) {
    static constexpr std::array<int, 3> columns[] = {{1, 2, 3}, {2, 1, 3}, {3, 1, 2}};
    return columns[(fighter.aim ? fighter.aim : fighter.pos) - 1];
}

static void changeHp(Fighter& fighter, double by) {
    fighter.hp = std::clamp(fighter.hp + by, 0.0, fighter.maxHp);
}

FightRules::FightRules(BattleData battle, const Tables& tables, Draw draw)
    : Fight(std::move(battle)), tables(tables), draw(std::move(draw)) {
    std::stable_sort(data.fighters.begin(), data.fighters.end(),
                     [](const Fighter& one, const Fighter& other) { return one.speed > other.speed; });
}

int FightRules::winner() const {
    if (!data.stands(OWN_SIDE)) return ENEMY_SIDE;
    if (!data.stands(ENEMY_SIDE)) return OWN_SIDE;
    return turns < mostTurns ? 0 : ENEMY_SIDE;
}

void FightRules::eachSkill(const Fighter& fighter, auto use) const {
    if (fighter.type == PLAYER_FIGHTER) return;
    for (const int id : fighter.skills)
        if (const PetSkillRow* skill = tables.petSkill.getVarById(id)) use(*skill);
}

Fighter* FightRules::fighterAt(int side, int pos) {
    for (Fighter& fighter : data.fighters)
        if (fighter.side == side && fighter.pos == pos) return &fighter;
    return nullptr;
}

// Roars give their whole side more attack for some turns. Who fell in an earlier duel is silent.
void FightRules::preWar(std::vector<FightEffect>& effects) {
    for (const Fighter& fighter : data.fighters)
        eachSkill(fighter, [&](const PetSkillRow& skill) {
            if (skill.belong != PET_SKIL_SHIXUEPAOXIAO || !fighter.alive()) return;
            FightEffect& roar = effects.emplace_back(FightEffect{fighter.id, skill.id, {}});
            for (Fighter& other : data.fighters) {
                if (other.side != fighter.side) continue;
                other.buff.push_back({skill.id, skill.round});
                roar.targets.push_back(other.id);
            }
        });
}

std::optional<FightAttack> FightRules::getNextRoundData() {
    if (winner()) return std::nullopt;
    FightAttack attack;
    if (turns++ == 0) preWar(attack.effects);

    Fighter& actor = *nextFighter();
    attack.id = actor.id;
    if (actor.type == PLAYER_FIGHTER)
        actAsPlayer(actor, chooseSkill(actor), attack);
    else
        actAsPet(actor, attack);
    attack.anger = actor.anger;
    return attack;
}

// The next one on his feet who isn't frightened out of his turn. Both sides stand, so there is one.
Fighter* FightRules::nextFighter() {
    for (;; ++roundIndex) {
        Fighter& fighter = data.fighters[roundIndex % data.fighters.size()];
        if (!fighter.alive()) continue;
        bool frightened = false;
        addAttack = 0;
        for (FightBuff& buff : fighter.buff) {
            buff.leftNum--;
            const PetSkillRow* skill = tables.petSkill.getVarById(buff.skillId);
            if (!skill) continue;
            if (skill->belong == PET_SKIL_LIAOYAKONGHE)
                frightened = true;
            else if (skill->belong == PET_SKIL_YUXUEFENZHAN)
                addAttack += skill->value;
            else
                addAttack += std::floor(fighter.attack * skill->value / 100);
        }
        std::erase_if(fighter.buff, [](const FightBuff& buff) { return buff.leftNum < 1; });
        if (frightened) continue;
        ++roundIndex;
        return &fighter;
    }
}

bool FightRules::setCastSkill(int id) {
    if (waitingSkill) return false;
    const SkillRow* skill = tables.skill.getVarById(id);
    Fighter* own = fighterAt(OWN_SIDE, 2);
    if (skill && own && own->anger >= skill->fury) {
        own->anger -= skill->fury;
        waitingSkill = id;
    }
    return true;
}

// What a player casts; without a skill he gathers anger for one.
const SkillRow* FightRules::chooseSkill(Fighter& player) {
    if (player.everySkill) return tables.skill.getVarById(player.everySkill);
    if (waitingSkill && player.side == OWN_SIDE)
        return tables.skill.getVarById(std::exchange(waitingSkill, 0));
    const SkillRow* skill = player.skills.empty() ? nullptr : tables.skill.getVarById(player.skills[0]);
    if (skill && player.anger >= skill->fury) {
        player.anger -= skill->fury;
        return skill;
    }
    player.anger = std::min(player.anger + player.fury, 100.0);
    return nullptr;
}

// The damage of a blow, up to a fifth off the attack. It is the same for all whom one blow hits.
double FightRules::rollHurt(const Fighter& actor) {
    const double attack = actor.attack + addAttack;
    const double part = attack * draw(1, 20) / 100;
    return std::floor(draw(1, 100) > 50 ? attack + part : attack - part);
}

void FightRules::actAsPlayer(Fighter& actor, const SkillRow* skill, FightAttack& attack) {
    const bool heals = skill && skill->type == healsAll;
    const size_t most = skill && skill->type != strikesOne ? 3 : 1;
    double change = -rollHurt(actor);
    bool isCrit = false;
    if (skill) {
        attack.skill = skill->id;
        change = std::floor(change * skill->value / 100);
        if (heals) change = -change;
    } else if (draw(1, 100) <= actor.crit) {
        isCrit = true;
        change *= 2;
    }
    for (const int pos : columnsOf(actor)) {
        Fighter* target = fighterAt(heals ? actor.side : OWN_SIDE + ENEMY_SIDE - actor.side, pos);
        if (!target || !target->alive()) continue;
        changeHp(*target, change);
        attack.targets.push_back(
            {.id = target->id, .hurt = change, .hp = target->hp, .isCrit = isCrit, .actorHp = actor.hp});
        if (attack.targets.size() == most) break;
    }
}

void FightRules::actAsPet(Fighter& actor, FightAttack& attack) {
    Fighter* target = nullptr;
    for (const int pos : columnsOf(actor)) {
        target = fighterAt(OWN_SIDE + ENEMY_SIDE - actor.side, pos);
        if (target && target->alive()) break;
    }
    int luck = 0;  // of the target: each level wards off one more thing
    eachSkill(*target, [&](const PetSkillRow& skill) {
        if (skill.belong == PET_SKIL_XINGYUN) luck = skill.level;
    });

    double hurt = rollHurt(actor);
    const bool isCrit = draw(1, 10000) <= actor.crit * 100 && luck < 4;
    if (isCrit) hurt *= 2;

    int ownLuck = 0;
    double stolen = 0;  // percent of the damage
    std::vector<const PetSkillRow*> fired;
    if (const PetSkillRow* skill = tables.petSkill.getVarById(actor.everySkill)) fired.push_back(skill);
    eachSkill(actor, [&](const PetSkillRow& skill) {
        const bool frightens = skill.belong == PET_SKIL_LIAOYAKONGHE && luck < 1;
        const bool pursues = skill.belong == PET_SKIL_CHENGSHENGZHUIJI && luck < 3;
        if ((frightens || pursues) && draw(1, 10000) < skill.value * 100) fired.push_back(&skill);
        if (skill.belong == PET_SKIL_XIXUE) stolen = skill.value;
        if (skill.belong == PET_SKIL_XINGYUN) ownLuck = skill.level;
    });
    // Only one of the two can happen in a turn.
    if (fired.size() == 2 && draw(1, 10000) >= 5000) fired[0] = fired[1];
    const PetSkillRow* skill = fired.size() == 1 || fired.size() == 2 ? fired[0] : nullptr;
    if (skill) attack.skill = skill->id;
    const bool pursues = skill && skill->belong == PET_SKIL_CHENGSHENGZHUIJI;
    if (skill && !pursues) target->buff.push_back({skill->id, 1});

    for (int strike = 0; strike <= int(pursues) && target->alive(); ++strike) {
        FightTarget& record = attack.targets.emplace_back(
            FightTarget{.id = target->id, .strike = strike, .hurt = -hurt, .isCrit = isCrit});
        hit(actor, *target, record, ownLuck >= 2);
        if (stolen > 0) {
            record.suckHp = std::floor(hurt * stolen / 100);
            changeHp(actor, record.suckHp);
        }
        record.actorHp = actor.hp;
    }
}

void FightRules::hit(Fighter& actor, Fighter& target, FightTarget& record, bool isLucky) {
    changeHp(target, record.hurt);
    eachSkill(target, [&](const PetSkillRow& skill) {
        if (skill.belong == PET_SKIL_YUXUEFENZHAN) {
            target.buff.push_back({skill.id, 1});
            record.woundedSkill = skill.id;
        } else if (skill.belong == PET_SKIL_MIANLICANGDAO && !isLucky) {
            record.reduceHp = std::ceil(-record.hurt * skill.value / 100);
            changeHp(actor, -record.reduceHp);
        }
    });
    record.hp = target.hp;
    if (!target.alive()) fall(target, record);
}

// Some come back once, and some help the others with their last breath.
void FightRules::fall(Fighter& target, FightTarget& record) {
    const PetSkillRow *relives = nullptr, *sacrifices = nullptr;
    eachSkill(target, [&](const PetSkillRow& skill) {
        if (skill.belong == PET_SKIL_QISIHUISHENG) relives = &skill;
        if (skill.belong == PET_SKIL_XISHENG) sacrifices = &skill;
    });
    if (relives && target.reliveCount == 0) {
        target.reliveCount++;
        target.hp = std::floor(target.maxHp * relives->value / 100);
        record.reliveSkill = relives->id;
        record.reliveHp = target.hp;
    } else if (sacrifices) {
        const double blood = std::floor(sacrifices->value * target.maxHp / 100);
        for (Fighter& ally : data.fighters) {
            if (ally.side != target.side || !ally.alive()) continue;
            changeHp(ally, blood);
            record.bloods.push_back({ally.id, blood, ally.hp});
            record.sacrificeSkill = sacrifices->id;
        }
    }
}
