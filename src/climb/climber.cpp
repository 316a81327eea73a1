#include "climb/climber.hpp"

#include "data/fight/fighters.hpp"
#include "data/player_rules.hpp"
#include "fight/fighter_view.hpp"

using namespace actions;

Climber::Climber(Session& session) : BaseUI(session, "map_climber") {
    setAnchor({0, 0});
    dress();
    on(ModelEvent::DRESS_CHANGE, [this] { dress(); });
}

void Climber::dress() {
    const PlayerData& player = session.model.playerData;
    Fighter self;
    takeLook(self,
             {.sex = player.sex,
              .dressId = checkDressId(player, session.model.now()).dressId,
              .armLevel = player.armLevel},
             session.tables);
    figure.removeAllChildren();
    figure.add(makeFigure(session, self)).play("idle");
}

void Climber::walk(const std::vector<Vec2>& way, float wait) {
    constexpr float stepSeconds = 0.3f, stepHeight = 10;
    std::vector<Action> steps = listed(delay(wait));
    for (const Vec2 point : way) steps.push_back(moveTo(stepSeconds, point));
    stopActions();
    run(sequence(std::move(steps)));
    figure.stopActions();
    figure.run(
        sequence(delay(wait), jumpBy(stepSeconds * float(way.size()), {}, stepHeight, 2 * int(way.size()))));
}
