#pragma once

#include "config/table.hpp"

struct AreaRow {
    int id = 0;
    int step = 0;
    std::string name;
    int needLevel = 0;
    int level = 0;  // gives the values of its monsters, and its drops
    int first = 0;  // monsters on the left, in the centre, on the right; 0: none
    int second = 0;
    int third = 0;
    int value1 = 0;  // their strength in percent
    int value2 = 0;
    int value3 = 0;
    std::string pic;

    static void fields(auto&& field) {
        field("id", &AreaRow::id);
        field("step", &AreaRow::step);
        field("name", &AreaRow::name);
        field("needLevel", &AreaRow::needLevel);
        field("level", &AreaRow::level);
        field("first", &AreaRow::first);
        field("second", &AreaRow::second);
        field("third", &AreaRow::third);
        field("value1", &AreaRow::value1);
        field("value2", &AreaRow::value2);
        field("value3", &AreaRow::value3);
        field("pic", &AreaRow::pic);
    }
};

// The stages of the story map.
class ConfigArea : public Table<AreaRow> {};

struct AreaBossRow {
    int id = 0;
    int step = 0;
    std::string name;
    int needLevel = 0;
    int level = 0;
    int first = 0;
    int second = 0;
    int third = 0;
    int value1 = 0;
    int value2 = 0;
    int value3 = 0;
    std::string pic;
    int exp = 0;
    int money = 0;

    static void fields(auto&& field) {
        field("id", &AreaBossRow::id);
        field("step", &AreaBossRow::step);
        field("name", &AreaBossRow::name);
        field("needLevel", &AreaBossRow::needLevel);
        field("level", &AreaBossRow::level);
        field("first", &AreaBossRow::first);
        field("second", &AreaBossRow::second);
        field("third", &AreaBossRow::third);
        field("value1", &AreaBossRow::value1);
        field("value2", &AreaBossRow::value2);
        field("value3", &AreaBossRow::value3);
        field("pic", &AreaBossRow::pic);
        field("exp", &AreaBossRow::exp);
        field("money", &AreaBossRow::money);
    }
};

// The boss stages.
class ConfigAreaBoss : public Table<AreaBossRow> {};

struct MonsterRow {
    int id = 0;
    std::string name;
    std::string desn;
    std::string pic;
    int color = 0;   // 1: drawn with the three shifts
    double hue = 0;  // degrees
    double saturation = 0;
    double lightness = 0;
    int base_fury = 0;
    int pet_id = 0;
    std::string effect_1;
    std::string effect_2;
    std::string effect_3;

    static void fields(auto&& field) {
        field("id", &MonsterRow::id);
        field("name", &MonsterRow::name);
        field("desn", &MonsterRow::desn);
        field("pic", &MonsterRow::pic);
        field("color", &MonsterRow::color);
        field("hue", &MonsterRow::hue);
        field("saturation", &MonsterRow::saturation);
        field("lightness", &MonsterRow::lightness);
        field("base_fury", &MonsterRow::base_fury);
        field("pet_id", &MonsterRow::pet_id);
        field("effect_1", &MonsterRow::effect_1);
        field("effect_2", &MonsterRow::effect_2);
        field("effect_3", &MonsterRow::effect_3);
    }
};

// How monsters look and are called.
class ConfigMonster : public Table<MonsterRow> {};

struct JjcRow {
    int id = 0;
    int type = 0;  // 1 wins of the day, 2 wins of all time
    int step = 0;
    int win = 0;
    int money = 0;
    int gold = 0;
    int item1 = 0;  // for men
    int item2 = 0;  // for women
    int itemCount1 = 0;

    static void fields(auto&& field) {
        field("id", &JjcRow::id);
        field("type", &JjcRow::type);
        field("step", &JjcRow::step);
        field("win", &JjcRow::win);
        field("money", &JjcRow::money);
        field("gold", &JjcRow::gold);
        field("item1", &JjcRow::item1);
        field("item2", &JjcRow::item2);
        field("itemCount1", &JjcRow::itemCount1);
    }
};

// The reward steps of the arena.
class ConfigJjc : public Table<JjcRow> {
public:
    const JjcRow* getVarByStepType(int step, int type) const;
};
