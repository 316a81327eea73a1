#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Story and boss stages
inline constexpr Number PVE_FIGHT{301};
inline constexpr Number PVE_FIGHT_CHECK_FIGHT{302};
inline constexpr Number PVE_FIGHT_PICK{303};
inline constexpr Number PVE_SAODANG{304};
inline constexpr Number PVE_FIGHT_BOSS{305};

}  // namespace Cmd
