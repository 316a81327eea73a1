#include "guild/war/party_war_scene.hpp"

using namespace actions;

WarScene::WarScene(Session& session, const Json& json)
    : GameScene(session),
      report(json, session.tables),
      stage(add(make<FightStage>(session, "pvpMap_1"))),
      header(stage.backLayer.add(make<WarHeader>(session, report))),
      foot(add(engine().layouts.load("ui/war_foot"))) {
    foot.find("skipBtn")->onClick([this] { leave(); });
    playNext();
}

void WarScene::playNext() {
    if (isLeaving) return;
    const bool isFirst = duels.empty();
    WarDuel* duel = report.nextDuel();
    const Join ready(
        engine().loop, [this, duel] { duel ? duels.back().start() : leave(); }, *this);
    if (isFirst) after(1, ready.part());
    if (!duel) return;

    duels.emplace_back(session, stage, *duel->fight, FightPlayer::Pace{},
                       FightPlayer::Listener{.ended = [this] { playNext(); }});
    const BattleData& data = duel->fight->data;
    for (const int side : {OWN_SIDE, ENEMY_SIDE}) {
        const std::vector<WarPlayer>& left = duel->left[size_t(side - 1)];
        const Fighter* fighting = data.getPlayerBySide(side);
        if (isFirst) {
            header.show(side, left);
        } else if (fighting && !stage.fighter(fighting->id)) {
            header.change(side, left);
            stage.changeSide(side, data.fighters, ready.part());
            foot.find("drum")->run(sequence(scaleTo(0.08f, 1.2f), scaleTo(0.25f, 1).ease(Ease::backOut)));
        }
    }
    for (const Fighter& fighter : data.fighters) {
        if (isFirst)
            stage.addFighter(fighter);
        else if (FighterView* stays = stage.fighter(fighter.id))
            stays->showBuffs(fighter.buff);
    }
}

void WarScene::leave() {
    if (std::exchange(isLeaving, true)) return;
    session.clouds.show([] { engine().director.popScene(); });
}

void WarScene::onEnter() {
    session.net.inBattle = true;
    session.audio.playMusic("audio/BGM_PvE_Last.mp3");
    session.clouds.openOver(*this);
}

void WarScene::onExit() {
    session.audio.stopMusic();
    session.audio.stopAllEffects();
    session.net.inBattle = false;
}
