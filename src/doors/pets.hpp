#pragma once

#include <functional>
#include <vector>

#include "data/pet_rules.hpp"
#include "doors/door.hpp"

namespace Doors {

inline constexpr PanelDoor<bool> PetPanel{GameConst::PET_PANEL_TAG};  // true: back leads to the role panel
inline constexpr PanelDoor<> PetBuyPanel{GameConst::PET_BUY_PANEL_TAG};

// Which of the player's pets PetSelectPanel offers. `chosen` runs when he has ticked one and confirmed; who
// opens it has made sure that PetRules::choose() finds some.
struct PetChoice {
    PetRules::Wish wish;
    std::function<void(const std::vector<int>& ids)> chosen = {};
    std::vector<int> ticked = {};  // at first
};
//     open(Doors::PetSelectPanel, {.wish = {PetRules::Use::sale}, .chosen = [this](const auto& ids) { … }});
inline constexpr Door<PetChoice> PetSelectPanel{"PetSelectPanel"};

}  // namespace Doors
