#pragma once

#include "doors/door.hpp"

namespace Doors {

inline constexpr PanelDoor<int> SkillPanel{GameConst::SKILL_PANEL_TAG};  // 1 skills, 2 meridians, 3 realms
inline constexpr PanelDoor<int> Vip{GameConst::VIP_PANEL_TAG};           // 1 privileges, 2 gifts

}  // namespace Doors
