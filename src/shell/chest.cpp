#include "shell/chest.hpp"

#include "shell/blocker.hpp"

using namespace actions;

Chest::Chest(ArmatureManager& armatures)
    : iv_box_close(add(make<Image>("ui/ui_res/box0.png"))),
      animBox(add(armatures.create(GameConst::BOX_ANIMATION))) {
    // To the right of the figure, free of the chat's line and the round buttons also on a flat screen.
    setPosition(screenCenter() + Vec2{210, -212});
    iv_box_close.name = "iv_box_close";
    iv_box_close.setAnchor({0.5f, 0});
    animBox.setPosition(0, lid);
    show(false);
}

void Chest::show(bool there) {
    stopActions();
    setVisible(there);
    setOpacity(255);
    setScale(1);
    iv_box_close.setVisible(true);
    if (animBox.movement() != "bankai") animBox.play("bankai");
}

void Chest::open() {
    iv_box_close.setVisible(false);
    animBox.play("quankai");
    run(sequence(delay(0.6f), fadeOut(0.4f), hide()));
}
