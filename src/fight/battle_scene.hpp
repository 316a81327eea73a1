#pragma once

#include "data/fight/battle_type.hpp"
#include "fight/fight_console.hpp"
#include "fight/fight_player.hpp"
#include "fight/result_panel.hpp"
#include "shell/game_scene.hpp"

// A fight as a scene of its own, from the opening clouds to the closing ones. What differs from one kind of
// fight to the next stands in the table of battle types; the scenes derived from this one know where the
// fight comes from and what follows it.
class BattleScene : public GameScene {
protected:
    struct Setting {
        BattleType type;
        int stage = 0;  // of the tower
        FightConsole::Skills skills;
        float begins;  // seconds until the fight does
        FightPlayer::Pace pace;
        float lingers;  // seconds from its end until the result
    };
    BattleScene(Session& session, std::unique_ptr<Fight> fight, const Setting& setting);

    // The fight has been seen to its end. Runs once.
    virtual void end() = 0;
    // Everybody goes, and the result takes their place. `back` leads away from it.
    void showResult(const ResultPanel::Outcome& outcome, std::function<void()> back);
    // Back to the scene below, behind clouds. Only the first time.
    void leave(std::function<void()> left = {});

    void onEnter() override;
    void onExit() override;

    const BattleRules& rules;
    const int stageNumber;
    const std::unique_ptr<Fight> fight;
    FightStage& stage;
    FightConsole& console;
    FightPlayer player;

private:
    void addHeader();
    void skip();

    std::optional<Join> over;  // the fight, and the bar of a skip
    bool hasSkipped = false;
    bool isLeaving = false;
};
