#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Guide step and tasks
inline constexpr Number UPDATE_STEP{2201};
inline constexpr Number VIEW_MISSIONS{2202};
inline constexpr Number UPDATE_STATUS{2203};
inline constexpr Number FINISH_MISSION{2204};
inline constexpr Number FINISH_TONG_MISSION{2205};

}  // namespace Cmd
