#pragma once

#include "doors/door.hpp"

namespace Doors {

inline constexpr PanelDoor<int> Shop{GameConst::SHOP_PANEL_TAG};  // 2: ingots for money; else goods

}  // namespace Doors
