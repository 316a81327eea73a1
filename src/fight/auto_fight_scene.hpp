#pragma once

#include "fight/battle_scene.hpp"

// A fight that the server has worked out, to be watched.
class AutoFightScene : public BattleScene {
public:
    struct Callbacks {
        std::function<void()> begins;           // it is to be seen
        std::function<void(bool isWon)> ended;  // the screen below is back
    };
    // `reply` is the answer of the command that began it.
    AutoFightScene(Session& session, BattleType type, const Json& reply, int stage, Callbacks callbacks);

protected:
    void onEnter() override;
    void end() override;

private:
    void showAutomaticSkill();

    const FightReward reward;
    const Callbacks callbacks;
};
