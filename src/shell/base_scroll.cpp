#include "shell/base_scroll.hpp"

using namespace actions;

static constexpr float rolledUp = 40;  // the paper's width
static constexpr float rodShift = 15;  // from the middle, while it is rolled up

struct WidthTo {
    float to;
    float from = 0;

    void start(Node& node) { from = node.size().width; }
    void apply(Node& node, float part) { node.setSize({from + (to - from) * part, node.size().height}); }
};

static float sign(int side) { return side == 0 ? -1.f : 1.f; }

BaseScroll::BaseScroll(Session& session, const std::string& layout, const Look& look)
    : BaseUI(session, layout), look(look) {
    const Vec2 middle{size().width / 2, size().height / 2};
    setBackground(black, 160);

    // The scroll is as wide as the opening through which it is seen.
    auto opening = make<Node>();
    opening->setAnchor({0.5f, 0.5f});
    opening->setPosition(middle);
    opening->setClips(true);
    root->removeFromParent();
    opening->add(root).setEdges({.centerX = 0, .centerY = 0});
    paper = &add(opening);

    for (const int side : {0, 1}) {
        auto rod = make<Image>("ui/ui_res/xuanxiu_juanzhou_zhou_img.png");
        rod->setSize(look.rod);
        rod->setScale(-sign(side), 1);
        rods[side] = &add(rod, 10);
    }
}

void BaseScroll::onEnter() {
    BaseUI::onEnter();
    onTouch({});  // not while it moves
    constexpr float time = 0.5f;
    root->setOpacity(0);
    root->run(fadeIn(time));
    const float way = look.paper.width / 2 - 1;
    for (const int side : {0, 1}) {
        rods[side]->setPosition(paper->position() + Vec2{sign(side) * rodShift, 0});
        rods[side]->setOpacity(0);
        rods[side]->run(parallel(moveBy(time, {sign(side) * way, 0}), fadeIn(time)));
    }
    paper->setSize({rolledUp, look.paper.height});
    paper->run(sequence(interval(time, WidthTo{look.paper.width}), call([this] { onOpened(); }), delay(0.2f),
                        call([this] { onClick([this] { close(); }); })));
}

void BaseScroll::runOutAnim(const std::function<void()>& ended) {
    constexpr float time = 0.3f;
    const auto leave = [] { return sequence(delay(0.2f), fadeOut(0.1f)); };
    root->run(leave());
    for (const int side : {0, 1}) {
        rods[side]->stopActions();
        const Vec2 rest = paper->position() + Vec2{sign(side) * rodShift, 0};
        rods[side]->run(parallel(moveTo(time, rest), leave()));
    }
    paper->stopActions();
    paper->run(sequence(interval(time, WidthTo{rolledUp}), call(ended)));
}
