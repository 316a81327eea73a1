#pragma once

#include <string_view>

// The kinds of fights, as commands and screens number them, and in what they differ.
enum class BattleType {
    arena = 1,
    arrest = 2,    // makes another player a servant at the furnace
    robPills = 3,  // from another player's furnace
    challenge = 4,
    seal = 5,
    robMine = 6,
    story = 10,
    boss = 11,
    festival = 20,
};

struct BattleRules {
    BattleType type;
    int start;   // the command that begins it
    int check;   // ... and the one that tells the server who won; 0: the server works the fight out and sends
                 // it
    int energy;  // what it costs
    std::string_view music;
    std::string_view tip;  // text key of what is said at the start; empty: nothing
    bool onStage;  // a stage of the map, below the power bar; else the two players stand in the header
};

const BattleRules& rulesOf(BattleType type);
