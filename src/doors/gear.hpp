#pragma once

#include "shell/screens.hpp"

namespace Doors {

// The piece of equipment, worn or in the bag, and the slot of the role panel where back leads; 0 just closes.
inline constexpr PanelDoor<int, int> EquipStrongUI{GameConst::EQUIP_STRONG_TAG};
inline constexpr PanelDoor<int, int> EquipWashUI{GameConst::EQUIP_WASH_TAG};
inline constexpr PanelDoor<int> EquipGCUI{GameConst::EQUIP_GC_TAG};    // the first piece to melt
inline constexpr PanelDoor<int> EquipMake{GameConst::EQUIP_MAKE_TAG};  // the recipe chosen first; 0: none
inline constexpr PanelDoor<> Quenching{GameConst::ROLE_QUENCHING_TAG};

}  // namespace Doors
