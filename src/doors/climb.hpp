#pragma once

#include "doors/door.hpp"

namespace Doors {

inline constexpr PanelDoor<> GatePanel{GameConst::GATE_PANEL_TAG};            // which tower, or the arena
inline constexpr PanelDoor<int, int> SweepPanel{GameConst::SWEEP_PANEL_TAG};  // the stage, and its map's type
inline constexpr PanelDoor<> RewardPanel{GameConst::ARENA_PANEL_TAG};         // the arena's rewards

// The home hosts them: see GameScene.
inline constexpr Door<int> PveMapScene{"PveMapScene"};  // the story's stages (1) or the bosses (2)
inline constexpr Door<> ArenaScene{"ArenaScene"};

}  // namespace Doors
