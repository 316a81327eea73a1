#pragma once

#include <functional>
#include <string>

#include "data/person.hpp"
#include "doors/door.hpp"

struct OtherPlayer;

namespace Doors {

// The furnace
inline constexpr PanelDoor<> Alchemy{GameConst::ALCHEMY_PANEL_TAG};
inline constexpr PanelDoor<> AlchemySlave{GameConst::ALCHEMY_SLAVE_TAG};  // who tends it

// The mine
inline constexpr Door<int> MiningUI{"MiningUI"};  // the slot shown first
inline constexpr Door<> RobUI{"RobUI"};
// That of a visited player. Who robs it notes so in his record.
inline constexpr Door<std::shared_ptr<OtherPlayer>> MiningOtherUI{"MiningOtherUI"};

// Practice
inline constexpr PanelDoor<> PracticeInfoPanel{GameConst::PRACTICE_INFO_PANEL_TAG};
inline constexpr PanelDoor<bool> ExePanel{GameConst::EXE_SELECT_TAG};  // the partner; true: as it was left
inline constexpr Door<Person> ExeTypePanel{"ExeTypePanel"};            // how long, and with whom, if anybody
// The same in answer to an invitation: who, its id, and what happens when the practice has begun.
inline constexpr Door<Person, std::string, std::function<void()>> AcceptPractice{"AcceptPractice"};
inline constexpr Door<> ExeTipPanel{"ExeTipPanel"};  // how it goes

// The seal
inline constexpr PanelDoor<std::shared_ptr<OtherPlayer>> SealUI{GameConst::SEAL_TAG};  // none: one's own
inline constexpr PanelDoor<> SealInviteUI{GameConst::SEAL_INVITE_TAG};
// The seal on a visited player, else on oneself. It stands in his home and draws itself anew on
// HomeEvent::refreshed; who breaks it notes so in the record and posts that.
inline constexpr Door<std::shared_ptr<OtherPlayer>> SealInMainUI{"SealInMainUI"};

}  // namespace Doors

namespace Hub {

inline constexpr HubEvent<> seal_select_ui_close{"seal_select_ui_close"};  // somebody was chosen to be sealed

}  // namespace Hub
