#include "role/page_panel.hpp"

#include <utility>

using namespace actions;

static constexpr float outside = 500;

void PagePanel::comeIn() {
    slide(outside, 0, [this] { run(sequence(delay(0.1f), call([this] { onOpened(); }))); });
}

void PagePanel::slideOut(const std::function<void()>& then) {
    if (isLeaving()) return;
    turnsPages = true;
    leave(then);
}

void PagePanel::runOutAnim(const std::function<void()>& ended) {
    if (std::exchange(turnsPages, false))
        slide(0, outside, ended);
    else
        BaseLayer::runOutAnim(ended);
}

void PagePanel::slide(float from, float to, const std::function<void()>& then) {
    constexpr float time = 0.2f;
    left.stopActions();
    right.stopActions();
    left.setPosition(-from, 0);
    right.setPosition(from, 0);
    left.run(sequence(moveTo(time, {-to, 0}), call(then)));
    right.run(moveTo(time, {to, 0}));
}
