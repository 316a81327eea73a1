#pragma once

#include "engine/ui/image.hpp"
#include "shell/armature_manager.hpp"

// The treasure box that stands in a home. Its place is its foot.
class Chest : public Node {
public:
    explicit Chest(ArmatureManager& armatures);

    void show(bool there);
    // It gives what it holds, and is gone.
    void open();

    static constexpr float lid = 59;  // above the foot

    Image& iv_box_close;

private:
    Armature& animBox;
};
