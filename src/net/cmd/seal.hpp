#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Sealing
inline constexpr Number OCCUPY_FIGHT{2801};
inline constexpr Number OCCUPY_END{2802};
inline constexpr Number OCCUPY_HELP{2803};
inline constexpr Number OCCUPY_RESIST{2804};
inline constexpr Number OCCUPY_INVITE{2805};
inline constexpr Number OCCUPY_GET{2806};

}  // namespace Cmd
