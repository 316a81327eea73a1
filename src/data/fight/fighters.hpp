#pragma once

#include "config/tables.hpp"
#include "data/fight/battle_data.hpp"
#include "data/player_data.hpp"

// Who meets whom, everybody at his real strength. Client and server ask the same functions.

// Whether the own player waits for orders or uses the skill that he has chosen for that.
enum class Casts { byHand, byItself };

BattleData storyBattle(const PlayerData& own, const AreaRow& stage, const Tables& tables, Seconds now);
BattleData bossBattle(const PlayerData& own, const AreaBossRow& stage, const Tables& tables, Seconds now);
// The beast that comes to the home at a festival is as strong as the player's level.
BattleData festivalBattle(const PlayerData& own, int monsterId, const Tables& tables, Seconds now);
// Players of any kind: arena, arrest, challenge, robbery, seal.
BattleData playerBattle(const PlayerData& own, const PlayerData& enemy, Casts casts, const Tables& tables,
                        Seconds now);
