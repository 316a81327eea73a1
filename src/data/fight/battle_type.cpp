#include "data/fight/battle_type.hpp"

#include <algorithm>
#include <iterator>

#include "net/cmd/arena.hpp"
#include "net/cmd/duels.hpp"
#include "net/cmd/furnace.hpp"
#include "net/cmd/mine.hpp"
#include "net/cmd/rewards.hpp"
#include "net/cmd/seal.hpp"
#include "net/cmd/stages.hpp"

static constexpr BattleRules battleTypes[] = {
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

const BattleRules& rulesOf(BattleType type) {
    return *std::find_if(std::begin(battleTypes), std::end(battleTypes),
                         [=](const BattleRules& rules) { return rules.type == type; });
}
