#include "rise/cultivation_tab.hpp"

#include <cmath>
#include <numbers>

CultivationTab::CultivationTab(Session& session, const std::string& layout) : BaseUI(session, layout) {
    glow.add(session.armatures.create(GameConst::BTN_SCROLL_EFFECT)).play("Animation1");
}

void CultivationTab::choose(int number) {
    chosen = number;
    update();
}

void CultivationTab::onExit() {
    for (const auto& effect : std::exchange(effects, {}))
        if (const NodeRef playing = effect.lock()) playing->removeFromParent();
    BaseUI::onExit();
}

Armature& CultivationTab::play(const GameConst::Animation& animation, const std::string& movement,
                               Node& layer, Vec2 at, std::function<void()> then) {
    constexpr int z = 10;
    Armature& effect = layer.add(session.armatures.create(animation), z);
    effect.setPosition(at);
    std::erase_if(effects, [](const auto& played) { return played.expired(); });
    effects.push_back(effect.weak_from_this());
    ArmatureManager::playAndRemove(effect, movement, std::move(then));
    return effect;
}

void CultivationTab::playRay(const GameConst::Animation& animation, const std::string& movement, float length,
                             Node& layer, Vec2 from, Vec2 to, std::function<void()> then) {
    const Vec2 way = to - from;
    Armature& ray = play(animation, movement, layer, from, std::move(then));
    ray.setScale(1, std::hypot(way.x, way.y) / length);
    ray.setRotation(std::atan2(way.x, way.y) * 180 / std::numbers::pi_v<float>);
}
