#pragma once

#include "engine/engine.hpp"

// Where a widget is on the device, in its pixels from the upper left corner: for pages and text boxes of the
// device that lie over it.
inline Rect getViewPosition(const Node& node) {
    return engine().screen.toDevice(node.worldTransform().bounds(node.bounds()));
}
