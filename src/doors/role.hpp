#pragma once

#include "doors/door.hpp"

struct OtherPlayer;

namespace Doors {

// The slot chosen first: 1 the weapon, 2 the dress, 3 pets, 4 to 6 equipment, 7 wings.
inline constexpr PanelDoor<int> RolePanel{GameConst::ROLE_PANEL_TAG};
inline constexpr PanelDoor<> SelfInfo{GameConst::SELF_INFO_TAG};
// The dress shown first. With 1 back leads to the tasks, with -1 to the festival's dress.
inline constexpr PanelDoor<int> AvatarPanel{GameConst::AVATAR_PANEL_TAG};
inline constexpr PanelDoor<int> RenameUI{GameConst::ROLE_RENAME_TAG};  // the stack of name cards in the bag

// A player's card. Ask for it with playerInfoReq(): the answer opens it.
inline constexpr Door<std::shared_ptr<const OtherPlayer>> RoleInfo{"RoleInfo"};

}  // namespace Doors

namespace Hub {

inline constexpr HubEvent<> updateSelfInfo{"updateSelfInfo"};
inline constexpr HubEvent<> updateSelfAvatar{"updateSelfAvatar"};

}  // namespace Hub
