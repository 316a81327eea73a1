#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Interaction fight
inline constexpr Number FIGHT_INTER{2001};
inline constexpr Number FIGHT_INTER_CHECK{2002};

}  // namespace Cmd
