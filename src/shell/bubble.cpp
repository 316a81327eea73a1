#include "shell/bubble.hpp"

#include "engine/engine.hpp"

using namespace actions;

std::shared_ptr<Layout> makeBubble(ArmatureManager& armatures) {
    constexpr float size = 100;
    auto bubble = make<Layout>(Size{size, size});
    bubble->name = "bubble";
    bubble->setAnchor({0.5f, 0.5f});
    bubble->setPosition(150, engine().screen.size().height - 200);
    Armature& bubbleAnim = bubble->add(armatures.create(GameConst::BUBBLE_ANIMATION));
    bubbleAnim.name = "bubbleAnim";
    bubbleAnim.setPosition(size / 2, size / 2);
    bubbleAnim.setScale(0.3f);
    bubbleAnim.play("blow");
    bubble->run(forever(sequence(moveBy(0.8f, {0, 10}), moveBy(0.8f, {0, -10}))));
    return bubble;
}
