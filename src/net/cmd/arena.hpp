#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Arena
inline constexpr Number JJC_FLUSH{1100};
inline constexpr Number JJC_FIGHT{1101};
inline constexpr Number JJC_FIGHT_CHEC{1102};
inline constexpr Number JJC_FIGHT_AWARD{1103};

}  // namespace Cmd
