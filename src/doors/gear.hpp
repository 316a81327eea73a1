#pragma once

#include <functional>
#include <vector>

#include "doors/door.hpp"

struct Item;

namespace Doors {

// What EquipSelectPanel offers. `chosen` runs when the player has ticked something and confirmed.
struct EquipChoice {
    std::vector<const Item*> pieces;
    std::function<void(const std::vector<const Item*>& chosen)> chosen;
    int most = 1;
    std::vector<const Item*> ticked = {};  // at first
};
//     open(Doors::EquipSelectPanel, {.pieces = bag.getEquipsByPos(1), .chosen = [this](const auto& chosen) {
//     … }});
inline constexpr Door<EquipChoice> EquipSelectPanel{"EquipSelectPanel"};

// The piece of equipment, worn or in the bag, and the slot of the role panel where back leads; 0 just closes.
inline constexpr PanelDoor<int, int> EquipStrongUI{GameConst::EQUIP_STRONG_TAG};
inline constexpr PanelDoor<int, int> EquipWashUI{GameConst::EQUIP_WASH_TAG};
inline constexpr PanelDoor<int> EquipGCUI{GameConst::EQUIP_GC_TAG};        // the first piece to melt
inline constexpr PanelDoor<int> EquipMake{GameConst::EQUIP_MAKE_TAG};      // the recipe chosen first; 0: none
inline constexpr PanelDoor<int> Quenching{GameConst::ROLE_QUENCHING_TAG};  // quality of the spirit

}  // namespace Doors
