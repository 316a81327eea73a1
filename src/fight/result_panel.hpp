#pragma once

#include "data/fight/battle_data.hpp"
#include "data/fight/battle_type.hpp"
#include "fight/fight_reward.hpp"
#include "shell/base_ui.hpp"

// The end of a fight. The winner of one that was worked out here is told to the server first; only when that
// agrees does the player see what he has won, or how he could get stronger.
class ResultPanel : public BaseUI {
public:
    struct Outcome {
        BattleType type;
        int stage = 0;  // of the tower
        int winner = 0;
        std::string fightId = {};
        std::string enemyId = {};
        FightReward reward = {};  // of a fight that the server has worked out
    };
    // `leave` leads away from the fight. It runs once.
    ResultPanel(Session& session, const Outcome& outcome, std::function<void()> leave);

    void onBackKey() override { end(); }

private:
    void check();
    void sendCheck(bool mayRepeat);
    Json checkMessage() const;
    void showChecked(const Json& reply);

    void showWin(const FightReward& reward);
    float showBonuses();
    void showExperience(const FightReward& reward);
    void showDrops(const std::vector<FightDrop>& drops);
    void showFestival(const FightReward& reward);
    void showArenaWin();
    void showLoss();
    void celebrate();
    Vec2 titlePlace() const;
    void appear(Node& layer, Node& panel, float buttonsY, Node* further = nullptr);

    bool hasNextStage() const;
    void fight(int stage);
    void end();

    const Outcome outcome;
    const std::function<void()> leaveFight;
    const bool won;
    bool hasLeft = false;
};
