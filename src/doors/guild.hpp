#pragma once

#include "doors/door.hpp"

namespace Doors {

inline constexpr Door<> PartyMainUI{"PartyMainUI"};                               // for members
inline constexpr PanelDoor<> PartyJoinUI{GameConst::PARTY_JOIN_TAG};              // for everybody else
inline constexpr Door<int> PartyInfoUI{"PartyInfoUI"};                            // a guild by its number
inline constexpr Door<> PartyWarMainUI{"PartyWarMainUI"};                         // within the hub
inline constexpr Door<> PartyWarReportUI{"PartyWarReportUI"};                     // within the hub of the war
inline constexpr Door<std::string> PartyWarReportInfoUI{"PartyWarReportInfoUI"};  // a match by its `fightId`

}  // namespace Doors

namespace Hub {

inline constexpr HubEvent<> party_main_close{"party_main_close"};  // closes the guild's screens

}  // namespace Hub
