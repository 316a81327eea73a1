#pragma once

#include "engine/scene/node.hpp"
#include "shell/armature_manager.hpp"

// Points at one place of the screen: everything else is dark and takes the touches, and a hand taps there. A
// place off the screen with no darkness blocks the whole screen unseen.
class MaskLayer : public Node {
public:
    static constexpr int z = 5000;  // on the running scene

    MaskLayer(ArmatureManager& armatures, const Rect& showRect, float alpha = 100);

    // Runs with a tap on the place, before that gets it.
    void onTap(std::function<void()> callback);

    // Where a widget is on the screen, moved up by `offset`. Its scale doesn't count.
    static Rect rectOf(const Node& node, float offset = 0);

private:
    const Rect hole;
};
