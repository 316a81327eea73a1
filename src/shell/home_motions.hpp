#pragma once

#include "shell/blocker.hpp"

// How things move in a home.

// Buttons grow out of a thing when it is tapped, and shrink into nothing again. A folded one takes no
// touches. The last call counts.
inline void unfold(Node& node, float seconds) {
    node.stopActions();
    node.setTakesTouches(true);
    node.run(actions::parallel(actions::fadeIn(seconds), actions::scaleTo(seconds, 1)));
}
inline void fold(Node& node, float seconds) {
    node.stopActions();
    node.setTakesTouches(false);
    node.run(actions::parallel(actions::fadeOut(seconds), actions::scaleTo(seconds, 0)));
}

// A thing that the player gets comes to the middle of the screen, growing; then what shows it takes over.
inline Action comeNear(std::function<void()> then) {
    using namespace actions;
    return sequence(parallel(moveTo(0.3f, screenCenter()), scaleTo(0.5f, 2)), call(std::move(then)));
}
