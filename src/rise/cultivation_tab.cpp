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

void CultivationTab::playRay(const GameConst::Animation& animation, const std::string& movement, float length,
                             Node& layer, Vec2 from, Vec2 to, std::function<void()> then) {
    const Vec2 way = to - from;
    Armature& ray = playEffect(session.armatures, animation, movement, layer, from, std::move(then));
    ray.setScale(1, std::hypot(way.x, way.y) / length);
    ray.setRotation(std::atan2(way.x, way.y) * 180 / std::numbers::pi_v<float>);
}
