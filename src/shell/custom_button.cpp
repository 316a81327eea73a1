#include "shell/custom_button.hpp"

#include <cmath>
#include <numbers>

CustomButton::CustomButton(const std::string& normal) : Button(normal) {
    setTakesTouches(false);
    add(make<Image>("ui/ui_res/home_hengduo_xiaoquan_img.png"), -1).setPosition(44, 45);
}

void CustomButton::goAction(bool close) {
    onFrame([this, close](double) { update(close); });
}

void CustomButton::update(bool close) {
    const float end = close ? startAngle : endAngle;
    const bool over = close ? curAngle < end : curAngle > end;
    if (over) {
        curAngle = end;
        setTakesTouches(!close);
        setOpacity(close ? 0 : 255);
        onFrame({});
    }
    const float angle = curAngle * std::numbers::pi_v<float> / 180;
    setPosition(originPos.x + radius * std::sin(angle), originPos.y + radius * std::cos(angle));
    if (over) return;
    const float direction = close ? -1 : 1;
    setOpacity(opacity() + direction * 255 / float(durFrame));
    curAngle += direction * (endAngle - startAngle) / float(durFrame);
}
