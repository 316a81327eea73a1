#pragma once

#include <list>

#include "fight/fight_player.hpp"
#include "guild/war/party_war_header.hpp"
#include "shell/game_scene.hpp"

// Two formations of the guild war meet, to be watched: one duel after the other.
class WarScene : public GameScene {
public:
    WarScene(Session& session, const Json& report);

    void onBackKey() override { leave(); }

protected:
    void onEnter() override;
    void onExit() override;

private:
    void playNext();
    void leave();

    WarReport report;
    FightStage& stage;
    WarHeader& header;
    Node& foot;
    std::list<FightPlayer> duels;  // one for each that has begun
    bool isLeaving = false;
};
