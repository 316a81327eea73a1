#pragma once

#include "engine/ui/button.hpp"
#include "engine/ui/image.hpp"
#include "shell/armature_manager.hpp"

// The furnace of a home: cold, burning, or with a finished pill above it.
class Stove : public Node {
public:
    enum State { empty, burning, done };

    explicit Stove(ArmatureManager& armatures);

    void show(State state);
    // On the furnace or its pill.
    void onTap(std::function<void()> action);
    // Where the pills come out, on the screen.
    Vec2 mouth() const;

    Image& ivStove;

private:
    Image& ivFire;     // the dark of a cold furnace
    Image& ivGossip1;  // the ring under it, still
    Image& ivGossip2;  // and turning
    Armature& animPill;
    Armature& animFire;
    Armature& animSmoke;
    Button& pillBg;
};
