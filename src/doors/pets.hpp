#pragma once

#include "shell/screens.hpp"

namespace Doors {

inline constexpr PanelDoor<bool> PetPanel{GameConst::PET_PANEL_TAG};  // true: back leads to the role panel
inline constexpr PanelDoor<> PetBuyPanel{GameConst::PET_BUY_PANEL_TAG};

}  // namespace Doors
