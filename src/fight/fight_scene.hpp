#pragma once

#include "data/fight/fight_rules.hpp"
#include "fight/battle_scene.hpp"

// What a fight that is worked out here is about, beside its type.
struct FightInfo {
    int areaStep = 0;          // the stage of the tower
    std::string fightId = {};  // of this fight, for the server
    std::vector<FightDrop> drops = {};
    std::shared_ptr<const PlayerData> enemy = {};
    int monsterId = 0;  // at the festival
};

// A fight that the player leads himself, against the beasts of a stage or against another player. The server
// only hears who has won.
class FightScene : public BattleScene {
public:
    FightScene(Session& session, BattleType type, const FightInfo& info);

    void exitBattle() override { leave(); }

protected:
    void end() override;

private:
    FightRules& duel;
    const FightInfo info;
};
