#include "talk/stamp.hpp"

using namespace actions;

static constexpr float stampSize = 0.8f;

void showStamp(Image& stamp, bool agreed) {
    stamp.setPicture(agreed ? "ui/ui_res/friend_qingqiutongyi_img.png"
                            : "ui/ui_res/friend_qingqiujvjue_img.png");
    stamp.stopActions();
    stamp.setVisible(true);
    stamp.setOpacity(255);
    stamp.setScale(stampSize);
}

void dropStamp(Image& stamp, bool agreed) {
    showStamp(stamp, agreed);
    constexpr float fall = 0.2f, shake = 0.04f;
    stamp.setOpacity(0);
    stamp.setScale(2);
    stamp.run(parallel(fadeIn(fall), scaleTo(fall, stampSize)));
    if (Node* card = stamp.parent())
        card->run(
            sequence(delay(fall), moveBy(shake, {0, -4}), moveBy(shake, {0, 6}), moveBy(shake, {0, -2})));
}
