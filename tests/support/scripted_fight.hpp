#pragma once

#include "data/fight/battle_data.hpp"
#include "data/game_const.hpp"

// Fighters to be shown: a woman with two pets, a man, three beasts.
inline Fighter fighterAt(int side, int pos, int type, const std::string& avatar, const std::string& name) {
    Fighter fighter;
    fighter.id = side * 10 + pos;
    fighter.name = name;
    fighter.type = type;
    fighter.side = side;
    fighter.pos = pos;
    fighter.avatar = avatar;
    fighter.sex = type != PLAYER_FIGHTER                     ? 0
                  : avatar.find("_nv_") != std::string::npos ? GameConst::PLAYER_FEMALE
                                                             : GameConst::PLAYER_MALE;
    if (type == PLAYER_FIGHTER) fighter.weapon = avatar.substr(0, avatar.find('_')) + "_hantiejia";
    fighter.grow = type == PET_FIGHTER ? 95 : 0;
    fighter.maxHp = fighter.hp = 1000;
    return fighter;
}

inline BattleData sampleBattle(const std::string& own = "back_nv_chunzhilis") {
    BattleData data;
    data.fighters = {fighterAt(OWN_SIDE, 1, PET_FIGHTER, "huoqilin_back", "火麒麟"),
                     fighterAt(OWN_SIDE, 2, PLAYER_FIGHTER, own, "清霜仙子"),
                     fighterAt(OWN_SIDE, 3, PET_FIGHTER, "jiuweihu_back", "九尾狐"),
                     fighterAt(ENEMY_SIDE, 1, MONSTER_FIGHTER, "yinyalang_front", "银牙狼"),
                     fighterAt(ENEMY_SIDE, 2, MONSTER_FIGHTER, "huyao_front", "虎妖"),
                     fighterAt(ENEMY_SIDE, 3, MONSTER_FIGHTER, "xuebianfu_front", "血蝙蝠")};
    return data;
}

// A fight whose turns are given. Hit points follow from them.
class ScriptedFight final : public Fight {
public:
    ScriptedFight(BattleData data, std::vector<FightAttack> turns)
        : Fight(std::move(data)), turns(std::move(turns)) {}

    std::optional<FightAttack> getNextRoundData() override {
        if (next == turns.size()) return {};
        const FightAttack& turn = turns[next++];
        for (const FightTarget& target : turn.targets) {
            const bool relives = target.reliveSkill != 0;
            setHp(target.id, relives ? target.reliveHp : target.hp);
            if (target.reduceHp > 0 || target.suckHp > 0) setHp(turn.id, target.actorHp);
            for (const FightBlood& blood : target.bloods) setHp(blood.id, blood.hp);
        }
        if (Fighter* actor = this->data.getPlayerById(turn.id)) actor->anger = turn.anger;
        return turn;
    }
    int winner() const override {
        return !data.stands(ENEMY_SIDE)                         ? OWN_SIDE
               : !data.stands(OWN_SIDE) || next == turns.size() ? ENEMY_SIDE
                                                                : 0;
    }

    size_t played() const { return next; }

private:
    void setHp(int id, double hp) {
        if (Fighter* fighter = data.getPlayerById(id)) fighter->hp = hp;
    }

    std::vector<FightAttack> turns;
    size_t next = 0;
};
