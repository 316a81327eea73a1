#pragma once

#include <functional>

#include "engine/scene/node.hpp"

// Spreads the building of a long list over several frames, so that a panel with a hundred rows opens without
// a jerk. It hangs on the node's frame callback: it runs while the node is on stage and ends with it, and a
// second start replaces the first.
namespace LoadUtils {

// Calls with 0, 1, 2 … as long as the index is below the count, which may be a fraction; one call a frame.
void loadBy1FPS(double count, Node& node, std::function<void(int index)> callback);
// With 0, 2, 4 …, for lists of two columns.
void load2By1FPS(double count, Node& node, std::function<void(int index)> callback);

}  // namespace LoadUtils
