#pragma once

#include "doors/door.hpp"

namespace Doors {

inline constexpr SceneDoor GuideScene{"GuideScene"};  // the first steps of a new player

}  // namespace Doors
