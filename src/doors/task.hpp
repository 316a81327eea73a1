#pragma once

#include "doors/door.hpp"

namespace Doors {

inline constexpr PanelDoor<> TaskPanel{GameConst::TASK_PANEL_TAG};

}  // namespace Doors
