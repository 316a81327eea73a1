#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

#include "net/cmd.hpp"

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

inline constexpr BattleRules battleTypes[] = {
    {BattleType::arena, Cmd::JJC_FIGHT, Cmd::JJC_FIGHT_CHEC, 0, "audio/BGM_PvE_Last.mp3", "", false},
    {BattleType::arrest, Cmd::FIGHT_SLAVE, Cmd::FIGHT_SLAVE_CHECK, 0, "audio/BGM_PvE_Last.mp3", "Fight_7",
     false},
    {BattleType::robPills, Cmd::FIGHT_ALCHEMY, 0, 0, "audio/BGM_PvE_Last.mp3", "Fight_7", false},
    {BattleType::challenge, Cmd::FIGHT_INTER, Cmd::FIGHT_INTER_CHECK, 0, "audio/BGM_PvE_Last.mp3", "", false},
    {BattleType::seal, Cmd::OCCUPY_FIGHT, 0, 2, "audio/BGM_PvE_Last.mp3", "", false},
    {BattleType::robMine, Cmd::COAL_FIGHT, 0, 0, "audio/BGM_PvE_Last.mp3", "", false},
    {BattleType::story, Cmd::PVE_FIGHT, Cmd::PVE_FIGHT_CHECK_FIGHT, 1, "audio/BGM_PvE_First.mp3", "Fight_7",
     true},
    {BattleType::boss, Cmd::PVE_FIGHT_BOSS, 0, 5, "audio/BGM_PvE_First.mp3", "Exe_7", true},
    {BattleType::festival, 0, Cmd::ACTIVE_FIGHT_XHJ, 0, "audio/BGM_PvE_Last.mp3", "", true},
};

constexpr const BattleRules& rulesOf(BattleType type) {
    return *std::find_if(std::begin(battleTypes), std::end(battleTypes),
                         [=](const BattleRules& rules) { return rules.type == type; });
}
