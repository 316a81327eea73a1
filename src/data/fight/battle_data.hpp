#pragma once

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// The records of a fight. They are the same whether this device works it out (FightRules) or the server has
// sent it (FightReport): both are a Fight, and whoever shows one needs no more than this file.
//
//     for (const Fighter& fighter : fight.data.fighters) …  // a figure at its side and column
//     while (const auto attack = fight.getNextRoundData()) {
//         … attack->effects, all at once
//         … attack->targets: the actor goes to the first and strikes `strikes()` times
//         … fight.data.fighters: bars, anger and icons as they are to be seen after the turn
//     }
//     … fight.winner()
//
// A turn is worked out when it is asked for. A figure whose fighter is alive again stands up.

enum FighterType { PLAYER_FIGHTER = 1, MONSTER_FIGHTER, PET_FIGHTER };
enum FightSide { OWN_SIDE = 1, ENEMY_SIDE };  // the lower half of the screen, the upper half

// What a pet skill does to a fighter for some turns.
struct FightBuff {
    int skillId = 0;  // of ConfigPetSkill; in a report of ConfigSkill when `ofPlayer` is set
    int leftNum = 0;  // turns of its bearer still to come
    bool ofPlayer = false;

    bool operator==(const FightBuff&) const = default;
};

struct Fighter {
    int id = 0;  // unique in the fight
    std::string name;
    int type = PLAYER_FIGHTER;
    int roleId = 0;  // of ConfigPet or ConfigMonster
    int side = OWN_SIDE;
    int pos = 2;  // column: 1 left, 2 centre, 3 right
    int aim = 0;  // the column that he strikes first; 0: his own
    int sex = 0;  // of players, and of the guide's tiger: colours the name
    int level = 0;
    int grow = 0;        // of pets: colours the name
    std::string avatar;  // the armature of the figure: "front_nan_…" of a player, "…_front" of others
    std::string weapon;  // of players: the armature whose part "weapon" the figure holds
    std::string face;    // of residents: the armature whose head the figure has
    bool color = false;  // the figure is drawn with these shifts
    double hue = 0;
    double saturation = 0;
    double lightness = 0;

    double maxHp = 0;
    double hp = 0;  // 0: dead
    double attack = 0;
    double speed = 0;
    double crit = 0;   // in percent
    double fury = 0;   // anger that a player gains in a turn
    double anger = 0;  // 0 to 100

    // What it uses by itself: of a player at most one of ConfigSkill, of a pet all its ConfigPetSkill.
    std::vector<int> skills;
    int everySkill = 0;  // used in each turn, at no cost
    std::vector<FightBuff> buff;
    int reliveCount = 0;

    bool alive() const { return hp > 0; }

    // His strength. His looks follow from it and from his player: takeLook().
    static void fields(auto&& field) {
        field("type", &Fighter::type);
        field("roleId", &Fighter::roleId);
        field("pos", &Fighter::pos);
        field("level", &Fighter::level);
        field("grow", &Fighter::grow);
        field("maxHp", &Fighter::maxHp);
        field("attack", &Fighter::attack);
        field("speed", &Fighter::speed);
        field("crit", &Fighter::crit);
        field("fury", &Fighter::fury);
        field("skills", &Fighter::skills);
    }
};

// Hit points that a dying pet gives to one of its side.
struct FightBlood {
    int id = 0;
    double addHp = 0;
    double hp = 0;  // what the healed one has then

    bool operator==(const FightBlood&) const = default;
};

// One hit, or one healing, of one fighter.
struct FightTarget {
    int id = 0;
    int strike = 0;   // 1 for the second blow of a pursuit
    double hurt = 0;  // negative damage, positive healing; 0: neither
    double hp = 0;    // what the target has after it; 0: it falls
    bool isCrit = false;

    // Pet skills of the target that this set off, to be named and shown.
    int woundedSkill = 0;  // it fights harder in its next turn
    int reliveSkill = 0;   // it fell and comes back with `reliveHp`
    double reliveHp = 0;
    int sacrificeSkill = 0;  // it fell and gives `bloods`
    std::vector<FightBlood> bloods;

    // What it did to the one who acts.
    double reduceHp = 0;  // lost to thorns
    double suckHp = 0;    // gained by life steal
    double actorHp = 0;   // what the actor has after both

    bool operator==(const FightTarget&) const = default;
};

// A skill that is shown before somebody acts: its fighter roars, and the others get the icon.
struct FightEffect {
    int id = 0;
    int skill = 0;  // of ConfigSkill for players, of ConfigPetSkill for others
    std::vector<int> targets;

    bool operator==(const FightEffect&) const = default;
};

// One turn.
struct FightAttack {
    std::vector<FightEffect> effects;  // come first, all at once
    int id = 0;                        // who acts; 0: nobody does, there are only effects
    int skill = 0;  // what is used: of ConfigSkill for players, of ConfigPetSkill for others; 0: a plain blow
    double anger = 0;                  // of the actor, afterwards
    std::vector<FightTarget> targets;  // by rising strike; the first one tells where the actor goes

    int strikes() const { return targets.empty() ? 0 : targets.back().strike + 1; }
    bool operator==(const FightAttack&) const = default;
};

// What the header shows of a player who fights.
struct BattlePlayer {
    std::string playerId;  // empty: monsters
    std::string name;
    int img = 0;
    int sex = 0;
    int level = 0;
    int realm = 0;    // below 1: none
    int pulseId = 0;  // below 1: none
    int dressId = 0;
    int armLevel = 0;

    static void fields(auto&& field) {
        field("playerId", &BattlePlayer::playerId);
        field("name", &BattlePlayer::name);
        field("img", &BattlePlayer::img);
        field("sex", &BattlePlayer::sex);
        field("level", &BattlePlayer::level);
        field("jj", &BattlePlayer::realm);
        field("pulseId", &BattlePlayer::pulseId);
        field("dressId", &BattlePlayer::dressId);
        field("armLevel", &BattlePlayer::armLevel);
    }
};

// Who fights whom, and how everybody is.
struct BattleData {
    std::array<BattlePlayer, 2> players;  // the own one, and the other
    std::vector<Fighter> fighters;

    const Fighter* getPlayerById(int id) const;
    Fighter* getPlayerById(int id);
    const Fighter* getPlayerBySide(int side, int pos = 2) const;
    const BattlePlayer& player(int side) const { return players[side == OWN_SIDE ? 0 : 1]; }
    // Whether a side still has somebody on his feet.
    bool stands(int side) const;
};

// How fast a turn is told, 1 being usual: long fights are told quicker and quicker.
constexpr double paceOfTurn(int turn) {
    constexpr int patience = 14;
    constexpr double step = 0.15, fastest = 3;
    return std::clamp(1 + step * (turn - patience), 1.0, fastest);
}

class Fight {
public:
    virtual ~Fight() = default;

    // The next turn; none once the fight is over.
    virtual std::optional<FightAttack> getNextRoundData() = 0;
    // The side that has won; 0 while the fight goes on.
    virtual int winner() const = 0;
    // Goes to the end at once and gives the last turn, from whose target the drops burst.
    FightAttack doSkip();

    BattleData data;

protected:
    Fight() = default;
    explicit Fight(BattleData data) : data(std::move(data)) {}
};
