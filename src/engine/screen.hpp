#pragma once

#include "engine/gfx/geometry.hpp"

// The design area on the device's screen: 640 wide, as high as the screen asks for, shown whole at one scale.
// Where the ratios differ, the rest of the screen stays empty.
class Screen {
public:
    static constexpr float width = 640;

    // Fixes the design area for the rest of the program. A screen flatter than 2:3 gets 640 x 960.
    Screen(int deviceWidth, int deviceHeight) {
        const float ratio = float(deviceHeight) / float(deviceWidth);
        design = {width, ratio < 1.5f ? 960 : float(double(width) * deviceHeight / deviceWidth)};
        resize(deviceWidth, deviceHeight);
    }
    // Only the scale follows a window that changes its size.
    void resize(int deviceWidth, int deviceHeight) {
        device = {float(deviceWidth), float(deviceHeight)};
        pixels = std::min(device.width / design.width, device.height / design.height);
    }

    Size size() const { return design; }
    Size deviceSize() const { return device; }
    // Device pixels for a design pixel.
    float scale() const { return pixels; }
    // Where the design area begins, in device pixels from the upper left corner.
    Vec2 margin() const {
        return {(device.width - design.width * pixels) / 2, (device.height - design.height * pixels) / 2};
    }
    Vec2 toDesign(Vec2 devicePoint) const {
        const Vec2 inside = devicePoint - margin();
        return {inside.x / pixels, design.height - inside.y / pixels};
    }
    // A rectangle of the design area in device pixels from the upper left corner.
    Rect toDevice(const Rect& rect) const {
        return {margin().x + rect.x * pixels, margin().y + (design.height - rect.top()) * pixels,
                rect.width * pixels, rect.height * pixels};
    }

private:
    Size design;
    Size device;
    float pixels = 1;
};
