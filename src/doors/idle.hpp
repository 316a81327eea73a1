#pragma once

#include "data/person.hpp"
#include "shell/screens.hpp"

struct OtherPlayer;

namespace Doors {

// The furnace
inline constexpr PanelDoor<> Alchemy{GameConst::ALCHEMY_PANEL_TAG};
inline constexpr PanelDoor<> AlchemySlave{GameConst::ALCHEMY_SLAVE_TAG};  // who tends it

// The mine
inline constexpr Door<int> MiningUI{"MiningUI"};  // the slot shown first
inline constexpr Door<> RobUI{"RobUI"};

// Practice
inline constexpr PanelDoor<> PracticeInfoPanel{GameConst::PRACTICE_INFO_PANEL_TAG};
inline constexpr PanelDoor<bool> ExePanel{GameConst::EXE_SELECT_TAG};  // the partner; true: as it was left
inline constexpr Door<Person> ExeTypePanel{"ExeTypePanel"};            // how long, and with whom, if anybody
inline constexpr Door<> ExeTipPanel{"ExeTipPanel"};                    // how it goes

// The seal
inline constexpr PanelDoor<std::shared_ptr<const OtherPlayer>> SealUI{
    GameConst::SEAL_TAG};  // none: one's own
inline constexpr PanelDoor<> SealInviteUI{GameConst::SEAL_INVITE_TAG};
// The seal on the player, which stands in the home and listens to HomeEvent.
inline constexpr Door<> SealInMainUI{"SealInMainUI"};

}  // namespace Doors
