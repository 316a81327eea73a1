#pragma once

#include "shell/anim_utils.hpp"

// The mark that something waits behind a button. It hops now and then.
class RedDot : public Image {
public:
    explicit RedDot(Vec2 at) : Image("ui/ui_res/friend_tishidian_img.png"), rest(at) {
        setPosition(at);
        setVisible(false);
    }

    // One that hops already goes on.
    void show(bool waiting) {
        if (isVisible() == waiting) return;
        if (waiting)
            AnimUtils::showBallAnim(*this, rest.y);
        else
            AnimUtils::hideBallAnim(*this);
    }

private:
    const Vec2 rest;
};
