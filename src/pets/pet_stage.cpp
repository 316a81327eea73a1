#include "pets/pet_stage.hpp"

#include "shell/cells.hpp"

using namespace actions;

PetStage::PetStage(Session& session, Node& stage)
    : stage(stage),
      session(session),
      scene(*stage.find<Image>("scene")),
      big(*stage.find<Image>("big")),
      glow(*stage.find("glow")),
      egg(stage.find("egg")),
      emptyLand(scene.picture()),
      size(big.scaleX()),
      foot(big.position().y),
      light(glow.opacity()) {
    Armature& petals =
        stage.add(session.armatures.create(GameConst::Animation("animation/home/petals_mid.csb")));
    petals.setEdges({.centerX = 0, .centerY = 0});
    petals.play("Animation");
}

void PetStage::show(const Pet* pet) {
    big.setVisible(pet);
    if (egg) egg->setVisible(!pet);
    if (pet) return showPet(session, stage, *pet);
    scene.setPicture(emptyLand);
}

// It may have left in the middle of a motion.
void PetStage::live() {
    constexpr float breath = 1.2f;
    big.stopActions();
    big.setPosition(big.position().x, foot);
    big.setRotation(0);
    big.setScale(size);
    big.run(forever(sequence(scaleTo(breath, size, size * 1.015f).ease(Ease::sineOut),
                             scaleTo(breath, size).ease(Ease::sineOut))));
    glow.stopActions();
    glow.setOpacity(light);
    glow.run(forever(sequence(fadeTo(breath, light), fadeTo(breath, light * 0.7f))));
    if (egg) rock(*egg, 2.5f);
}

void PetStage::hop() { big.run(jumpBy(0.35f, {}, 28, 1)); }

void PetStage::land() { big.run(jumpBy(0.5f, {}, 60, 2)); }

void PetStage::leave(std::function<void()> ended) {
    constexpr float time = 0.6f;
    big.run(sequence(parallel(moveBy(time, {280, 12}).ease(Ease::in), jumpBy(time, {}, 14, 3), fadeOut(time)),
                     call(std::move(ended))));
}

void PetStage::shakeHead() {
    big.run(repeat(2, sequence(rotateBy(0.08f, 3), rotateBy(0.16f, -6), rotateBy(0.08f, 3))));
}

void PetStage::rock(Node& egg, float pause) {
    egg.stopActions();
    egg.setRotation(0);
    egg.run(forever(sequence(delay(pause), rotateTo(0.1f, -8), rotateTo(0.2f, 8), rotateTo(0.1f, 0))));
}
