#pragma once

#include <functional>

#include "engine/scene/node.hpp"

// How much a row and a picture give way under the finger.
inline constexpr float rowPress = 0.98f;

// Makes a node answer a tap like a button: it shrinks by that share while the finger is on it.
inline void onPress(Node& node, float share, std::function<void()> action) {
    const Vec2 rest{node.scaleX(), node.scaleY()};
    node.onTouch([rest, share, action = std::move(action)](Node& sender, Touch phase) {
        const float now = sender.isHighlighted() ? share : 1;
        sender.setScale(rest.x * now, rest.y * now);
        if (phase == Touch::ended) action();
    });
}
