#include "shell/action_tip.hpp"

#include "engine/ui/label.hpp"
#include "shell/blocker.hpp"

using namespace actions;

static constexpr int tipZ = 9999;
static constexpr float gap = 4;

void ActionTip::showTip(const std::string& text) {
    auto label = make<Label>(text, 28);
    label->setAlign(Align::center);
    label->setShadow({black, 150, {1, -2}});
    const Size words = label->size();

    auto bar = make<Image>("ui/ui_res/tip_xiaotishidan.png");
    bar->setSize({words.width + 200, words.height + 10});
    bar->setPosition(screenCenter() + Vec2{0, roomFor(*bar)});
    label->setPosition(bar->size().width / 2, bar->size().height / 2);
    bar->add(label);
    bar->run(sequence(moveBy(0.6f, {0, rise}), delay(1.9f), parallel(fadeOut(0.5f), moveBy(0.5f, {0, 120})),
                      removeSelf()));
    engine().director.runningScene()->add(bar, tipZ);
}

// Below those that still stand, in the highest place that is free: how far from where a single tip comes up,
// in whose middle both are measured.
float ActionTip::roomFor(Node& bar) {
    makeRoom();
    const float height = bar.size().height + gap;
    float top = height / 2;
    auto next = standing.begin();
    for (; next != standing.end() && next->top > top - height; ++next) top = next->top - next->height;
    standing.insert(next, {bar.weak_from_this(), top, height, shown++});
    return top - height / 2;
}

void ActionTip::makeRoom() {
    constexpr size_t most = 3;
    std::erase_if(standing, [](const Room& room) { return room.tip.expired(); });
    if (standing.size() < most) return;
    const auto oldest = std::min_element(standing.begin(), standing.end(),
                                         [](const Room& a, const Room& b) { return a.number < b.number; });
    const NodeRef tip = oldest->tip.lock();
    standing.erase(oldest);
    tip->stopActions();
    tip->run(sequence(fadeOut(0.1f), removeSelf()));
}

void ActionTip::show(const std::string& text) {
    waiting.push_back(text);
    if (!isRunning) release();
}

void ActionTip::release() {
    isRunning = !waiting.empty();
    if (!isRunning) return;
    showTip(waiting.front());
    waiting.pop_front();
    engine().loop.delayCall(
        0.1, [this] { release(); }, *this);
}
