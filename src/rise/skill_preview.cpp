#include "rise/skill_preview.hpp"

#include "data/fight/fighters.hpp"
#include "fight/fighter_view.hpp"

using namespace actions;

static void act(Node& place, const std::string& movement, std::function<void()> blow = {}) {
    if (place.children().empty()) return;
    auto& figure = static_cast<Armature&>(*place.children().front());
    playOnce(figure, movement, std::move(blow), [&figure] {
        figure.onEvent({});
        figure.play("idle");
    });
}

void SkillPreview::takeFigures() {
    constexpr int tiger = 10001;
    const BattleData battle =
        festivalBattle(session.model.playerData, tiger, session.tables, session.model.now());
    for (Node* place : {&caster, &target}) {
        place->removeAllChildren();
        if (const Fighter* fighter = battle.getPlayerBySide(place == &caster ? OWN_SIDE : ENEMY_SIDE))
            place->add(makeFigure(session, *fighter)).play("idle");
    }
}

void SkillPreview::show(const SkillRow& skill) {
    rest();
    stage.run(forever(sequence(delay(0.6f), call([this, &skill] { cast(skill); }), delay(2.4f))));
}

void SkillPreview::cast(const SkillRow& skill) {
    constexpr int heals = 3;
    Node& aim = skill.type == heals ? caster : target;
    act(caster, "attack", [this, &skill, &aim] {
        constexpr int z = 10;
        const std::string effect = "animation/skill/" + skill.pic + "/" + skill.pic + ".csb";
        Armature& light = stage.add(session.armatures.create(GameConst::Animation(effect)), z);
        light.setPosition(aim.position());
        ArmatureManager::playAndRemove(light, "Animation1");
        if (&aim == &target) act(target, "hit");
    });
}
