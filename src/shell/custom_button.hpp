#pragma once

#include "engine/ui/button.hpp"

// A button that folds out along an arc, fading in, and back again. Angles are in degrees, clockwise from
// straight up. It takes touches once it is out.
class CustomButton : public Button {
public:
    static constexpr int durFrame = 12;  // frames that a turn takes

    explicit CustomButton(const std::string& normal = "");

    void setOriginPos(Vec2 center) { originPos = center; }
    void setRadius(float length) { radius = length; }
    void setStartAngle(float degrees) { startAngle = degrees; }
    void setEndAngle(float degrees) { endAngle = degrees; }
    // Folds or unfolds it.
    void goAction(bool close);

protected:
    CustomButton(const CustomButton&) = default;
    NodeRef copy() const override { return NodeRef(new CustomButton(*this)); }

private:
    void update(bool close);

    float curAngle = 180;
    float startAngle = 180;
    float endAngle = 360;
    float radius = 100;
    Vec2 originPos;
};
