#pragma once

#include <string>

#include "doors/door.hpp"

namespace Doors {

inline constexpr PanelDoor<> MsgMenu{GameConst::TALK_MENU_TAG};
inline constexpr Door<> ChatWorld{"ChatWorld"};
inline constexpr Door<> ChatParty{"ChatParty"};
inline constexpr Door<std::string, std::string, int> ChatOther{"ChatOther"};  // id, name, sex
inline constexpr Door<> ChatList{"ChatList"};                                 // private messages
inline constexpr Door<> MsgInvite{"MsgInvite"};
inline constexpr Door<> MsgNews{"MsgNews"};

inline constexpr PanelDoor<> Friend{GameConst::FRIEND_PANEL_TAG};
inline constexpr PanelDoor<> FriendSearch{GameConst::FRIEND_SEARCH_TAG};

}  // namespace Doors

namespace Hub {

// Somebody whom the search for friends may have found is one now.
inline constexpr HubEvent<std::string> removeRecommendItem{"removeRecommendItem"};

}  // namespace Hub
