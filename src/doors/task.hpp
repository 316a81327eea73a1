#pragma once

#include "shell/screens.hpp"

namespace Doors {

inline constexpr PanelDoor<> TaskPanel{GameConst::TASK_PANEL_TAG};

}  // namespace Doors
