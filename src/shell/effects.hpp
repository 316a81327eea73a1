#pragma once

#include <vector>

#include "shell/armature_manager.hpp"

// What plays once on a panel. A panel that is kept ends it when it leaves, so it comes back without.
class Effects {
public:
    explicit Effects(ArmatureManager& armatures) : armatures(armatures) {}

    // Plays a movement on a layer, then goes on, unless the panel has left.
    Armature& play(const GameConst::Animation& animation, const std::string& movement, Node& layer, Vec2 at,
                   std::function<void()> then = {});
    void end();

private:
    ArmatureManager& armatures;
    std::vector<std::weak_ptr<Node>> playing;
};
