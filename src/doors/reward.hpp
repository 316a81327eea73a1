#pragma once

#include <functional>

#include "doors/door.hpp"

namespace Doors {

// A GameConst::Lack; the function runs when the panel has helped. See SceneManager::showLackPanel().
inline constexpr Door<int, std::function<void()>> LackPanel{"LackPanel"};

}  // namespace Doors
