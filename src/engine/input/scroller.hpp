#pragma once

#include "engine/gfx/geometry.hpp"

// What takes a finger over from the widgets inside it when the finger moves along its axis.
class Scroller {
public:
    // A finger came down on it or on a widget inside it.
    virtual void fingerDown(Vec2 point) = 0;
    virtual bool wantsDrag(Vec2 moved) const = 0;
    virtual void dragBegan() = 0;
    // The whole way since the drag began, on the screen.
    virtual void dragMoved(Vec2 moved) = 0;
    virtual void dragEnded() = 0;
    // A mouse wheel over it: below 0 is towards the end.
    virtual void wheelTurned(float steps) = 0;

protected:
    ~Scroller() = default;
};
