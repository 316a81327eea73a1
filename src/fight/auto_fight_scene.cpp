#include "fight/auto_fight_scene.hpp"

#include <nlohmann/json.hpp>

#include "core/record_json.hpp"
#include "data/fight/fight_report.hpp"
#include "doors/fight.hpp"

AutoFightScene::AutoFightScene(Session& session, BattleType type, const Json& reply, int stage,
                               Callbacks callbacks)
    : BattleScene(session, std::make_unique<FightReport>(parseJson(readText(reply, "fi")), session.tables),
                  {.type = type,
                   .stage = stage,
                   .skills = FightConsole::Skills::byThemselves,
                   .begins = 1,
                   .pace = {},
                   .lingers = 1}),
      reward(recordFrom<FightReward>(reply)),
      callbacks(std::move(callbacks)) {
    showAutomaticSkill();
}

void AutoFightScene::showAutomaticSkill() {
    const Fighter* own = fight->data.getPlayerBySide(OWN_SIDE);
    if (own && !own->skills.empty()) return console.markAutomatic(own->skills.front());
    after(0.5f, [this] { session.tips.show(session.getText("Battle_10")); });
}

void AutoFightScene::onEnter() {
    BattleScene::onEnter();
    if (callbacks.begins) callbacks.begins();
    session.model.eventManager.call(Hub::auto_fight_begin);
}

void AutoFightScene::end() {
    const auto back = [this] {
        leave([&session = session, type = rules.type, winner = fight->winner(), ended = callbacks.ended] {
            session.model.eventManager.call(Hub::auto_fight_end);
            if (type == BattleType::robPills)
                session.model.events.post(ModelEvent::FIGHT_ALCHEMY_UPDATE, winner);
            if (ended) ended(winner == OWN_SIDE);
        });
    };
    if (rules.type == BattleType::boss)
        showResult({.type = rules.type, .stage = stageNumber, .winner = fight->winner(), .reward = reward},
                   back);
    else
        back();
}
