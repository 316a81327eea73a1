#pragma once

#include "shell/screens.hpp"

namespace Doors {

inline constexpr PanelDoor<int> TaskPanel{GameConst::TASK_PANEL_TAG};  // 1 daily tasks, 2 challenges

}  // namespace Doors
