#pragma once

#include <string>

#include "engine/scene/node.hpp"

// Small bubbles that point at something and sway, for the caller to place.

// Points sideways; `flipped` to the right.
NodeRef createGuideTip(const std::string& text, float width, bool flipped = false);
// Points down.
NodeRef createDownTip(const std::string& text, bool flipped = false);
