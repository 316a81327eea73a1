#pragma once

#include "config/table.hpp"

struct PlayerLevelRow {
    int id = 0;
    int level = 0;
    std::int64_t exp = 0;  // completes the level
    int attack = 0;
    int hp = 0;
    int speed = 0;
    int fury = 0;
    int crit = 0;  // in hundredths of a percent
    int attackmonster = 0;
    int hpmonster = 0;
    int speedmonster = 0;
    int furymonster = 0;
    int critmonster = 0;
    int value = 0;

    static void fields(auto&& field) {
        field("id", &PlayerLevelRow::id);
        field("level", &PlayerLevelRow::level);
        field("exp", &PlayerLevelRow::exp);
        field("attack", &PlayerLevelRow::attack);
        field("hp", &PlayerLevelRow::hp);
        field("speed", &PlayerLevelRow::speed);
        field("fury", &PlayerLevelRow::fury);
        field("crit", &PlayerLevelRow::crit);
        field("attackmonster", &PlayerLevelRow::attackmonster);
        field("hpmonster", &PlayerLevelRow::hpmonster);
        field("speedmonster", &PlayerLevelRow::speedmonster);
        field("furymonster", &PlayerLevelRow::furymonster);
        field("critmonster", &PlayerLevelRow::critmonster);
        field("value", &PlayerLevelRow::value);
    }
};

// The levels of a character, and of monsters.
class ConfigPlayerLevel : public Table<PlayerLevelRow> {};

// What a skill of a character does, by its type.
enum SkillType { strikesOne = 1, strikesAll, healsAll };

struct SkillRow {
    int id = 0;
    int type = 0;
    int step = 0;
    std::string name;
    std::string desn;
    std::string pic;
    int fury = 0;
    int value = 0;
    int study = 0;  // level that may learn it
    int item = 0;
    int count = 0;
    int money = 0;

    static void fields(auto&& field) {
        field("id", &SkillRow::id);
        field("type", &SkillRow::type);
        field("step", &SkillRow::step);
        field("name", &SkillRow::name);
        field("desn", &SkillRow::desn);
        field("pic", &SkillRow::pic);
        field("fury", &SkillRow::fury);
        field("value", &SkillRow::value);
        field("study", &SkillRow::study);
        field("item", &SkillRow::item);
        field("count", &SkillRow::count);
        field("money", &SkillRow::money);
    }
};

// The skills of a character: three kinds of ten steps.
class ConfigSkill : public Table<SkillRow> {
public:
    const SkillRow* getVarByLevelAndType(int step, int type) const;
};

struct PulseRow {
    int id = 0;
    int sort = 0;
    int step = 0;
    std::string name;
    std::string desn;
    int item = 0;   // the pill that feeds it
    int value = 0;  // pills that fill it
    int attack = 0;
    int hp = 0;
    int speed = 0;
    int fury = 0;
    int crit = 0;  // in hundredths of a percent

    static void fields(auto&& field) {
        field("id", &PulseRow::id);
        field("sort", &PulseRow::sort);
        field("step", &PulseRow::step);
        field("name", &PulseRow::name);
        field("desn", &PulseRow::desn);
        field("item", &PulseRow::item);
        field("value", &PulseRow::value);
        field("attack", &PulseRow::attack);
        field("hp", &PulseRow::hp);
        field("speed", &PulseRow::speed);
        field("fury", &PulseRow::fury);
        field("crit", &PulseRow::crit);
    }
};

// The meridians.
class ConfigPulse : public Table<PulseRow> {};

struct RealmRow {
    int id = 0;
    int step = 0;
    std::string name;
    int level = 0;
    int pulse = 0;  // meridians that must be open
    int item = 0;
    int count = 0;
    int attack = 0;
    int hp = 0;
    int speed = 0;
    int fury = 0;
    int crit = 0;  // in hundredths of a percent
    int minSkill = 0;
    int maxSkill = 0;
    int skillValue = 0;

    static void fields(auto&& field) {
        field("id", &RealmRow::id);
        field("step", &RealmRow::step);
        field("name", &RealmRow::name);
        field("level", &RealmRow::level);
        field("pulse", &RealmRow::pulse);
        field("item", &RealmRow::item);
        field("count", &RealmRow::count);
        field("attack", &RealmRow::attack);
        field("hp", &RealmRow::hp);
        field("speed", &RealmRow::speed);
        field("fury", &RealmRow::fury);
        field("crit", &RealmRow::crit);
        field("minSkill", &RealmRow::minSkill);
        field("maxSkill", &RealmRow::maxSkill);
        field("skillValue", &RealmRow::skillValue);
    }
};

// The realms.
class ConfigRealm : public Table<RealmRow> {};

struct SuckRow {
    int id = 0;
    int time = 0;  // seconds
    int execution = 0;
    int gold = 0;
    int suck = 0;

    static void fields(auto&& field) {
        field("id", &SuckRow::id);
        field("time", &SuckRow::time);
        field("execution", &SuckRow::execution);
        field("gold", &SuckRow::gold);
        field("suck", &SuckRow::suck);
    }
};

// The lengths of a practice.
class ConfigSuck : public Table<SuckRow> {};
