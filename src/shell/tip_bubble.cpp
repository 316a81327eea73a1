#include "shell/tip_bubble.hpp"

#include "engine/ui/image.hpp"
#include "engine/ui/label.hpp"

using namespace actions;

static NodeRef makeBubble(const std::string& picture, float width, const std::string& text, Vec2 shift,
                          Vec2 sway, bool flipped) {
    auto ground = make<Image>(picture);
    const Size size{width > 0 ? width : ground->size().width, ground->size().height};
    const Vec2 center{size.width / 2, size.height / 2};
    ground->setSize(size);
    ground->setPosition(center);
    if (flipped) ground->setScale(-1, 1);

    auto bubble = make<Node>();
    bubble->setAnchor({0.5f, 0.5f});
    bubble->setSize(size);
    bubble->add(ground);
    bubble->add(make<Label>(text, 18, Color{102, 0, 0}), 1, 1).setPosition(center + shift);
    bubble->run(forever(sequence(moveBy(0.8f, sway), moveBy(0.8f, sway * -1))));
    return bubble;
}

NodeRef createGuideTip(const std::string& text, float width, bool flipped) {
    return makeBubble("ui/ui_res/gongyong_zhishijiantoudi.png", width, text, {flipped ? -3.f : 5.f, 2},
                      {20, 0}, flipped);
}

NodeRef createDownTip(const std::string& text, bool flipped) {
    return makeBubble("ui/ui_res/menpaizhan_tishipaopao.png", 0, text, {0, 7}, {0, 20}, flipped);
}
