#include "shell/effects.hpp"

Armature& playEffect(ArmatureManager& armatures, const GameConst::Animation& animation,
                     const std::string& movement, Node& layer, Vec2 at, std::function<void()> then) {
    constexpr int z = 100;
    Armature& effect = passBy(layer, armatures.create(animation), z);
    effect.setPosition(at);
    ArmatureManager::playAndRemove(effect, movement, std::move(then));
    return effect;
}
