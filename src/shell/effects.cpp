#include "shell/effects.hpp"

#include <utility>

Armature& Effects::play(const GameConst::Animation& animation, const std::string& movement, Node& layer,
                        Vec2 at, std::function<void()> then) {
    constexpr int z = 100;
    Armature& effect = layer.add(armatures.create(animation), z);
    effect.setPosition(at);
    std::erase_if(playing, [](const auto& played) { return played.expired(); });
    playing.push_back(effect.weak_from_this());
    ArmatureManager::playAndRemove(effect, movement, std::move(then));
    return effect;
}

void Effects::end() {
    for (const auto& effect : std::exchange(playing, {}))
        if (const NodeRef shown = effect.lock()) shown->removeFromParent();
}
