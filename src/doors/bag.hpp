#pragma once

#include "doors/door.hpp"

namespace Doors {

inline constexpr PanelDoor<> BagPanel{GameConst::BAG_PANEL_TAG};

}  // namespace Doors

namespace Hub {

inline constexpr HubEvent<> updateBag{"updateBag"};

}  // namespace Hub
