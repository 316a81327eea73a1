#pragma once

#include "data/fight/fight_rules.hpp"
#include "fight/fight_player.hpp"
#include "shell/game_scene.hpp"

// The fight of the opening film: a new player can only watch how the tiger wins.
class GuideFightScene : public GameScene {
public:
    explicit GuideFightScene(Session& session);

protected:
    void onEnter() override;
    void onExit() override;

private:
    void end();

    FightRules fight;
    FightStage& stage;
    FightPlayer player;
};
