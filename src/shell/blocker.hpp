#pragma once

#include "engine/engine.hpp"
#include "engine/ui/image.hpp"

// A layer over the whole screen that takes every touch. Black at this opacity, which what it holds does not
// share.
inline std::shared_ptr<Layout> makeBlocker(float opacity = 0) {
    auto layer = make<Layout>(engine().screen.size());
    layer->setBackground(black, opacity);
    layer->setTakesTouches(true);
    return layer;
}

// The middle of the screen, for what hangs in a scene.
inline Vec2 screenCenter() {
    const Size size = engine().screen.size();
    return {size.width / 2, size.height / 2};
}
