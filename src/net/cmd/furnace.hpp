#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Alchemy and servants
inline constexpr Number ALCHEMY{901};
inline constexpr Number GET_ALCHEMY{902};
inline constexpr Number SPEED_ALCHEMY{903};
inline constexpr Number STOP_ALCHEMY{904};
inline constexpr Number ADD_POWER{905};
inline constexpr Number FIRE_VIEW{906};
inline constexpr Number NVITE_FIRE{907};
inline constexpr Number FIGHT_SLAVE{911};
inline constexpr Number FIGHT_SLAVE_CHECK{912};
inline constexpr Number FIGHT_ALCHEMY{913};
inline constexpr Number FIGHT_ALCHEMY_CHECK{914};
inline constexpr Number GET_SLAVE{915};

}  // namespace Cmd
