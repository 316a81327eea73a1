#include "talk/seal.hpp"

using namespace actions;

static constexpr float sealSize = 0.8f;

void showSeal(Image& seal, bool agreed) {
    seal.setPicture(agreed ? "ui/ui_res/friend_qingqiutongyi_img.png"
                           : "ui/ui_res/friend_qingqiujvjue_img.png");
    seal.stopActions();
    seal.setVisible(true);
    seal.setOpacity(255);
    seal.setScale(sealSize);
}

void dropSeal(Image& seal, bool agreed) {
    showSeal(seal, agreed);
    constexpr float fall = 0.2f, shake = 0.04f;
    seal.setOpacity(0);
    seal.setScale(2);
    seal.run(parallel(fadeIn(fall), scaleTo(fall, sealSize)));
    if (Node* card = seal.parent())
        card->run(
            sequence(delay(fall), moveBy(shake, {0, -4}), moveBy(shake, {0, 6}), moveBy(shake, {0, -2})));
}
