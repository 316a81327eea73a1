#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Dual cultivation (practice)
inline constexpr Number EXERCISE_START{200};
inline constexpr Number EXERCISE_END{201};
inline constexpr Number EXERCISE_FRIEND{203};
inline constexpr Number EXERCISE_INFO{204};
inline constexpr Number EXERCISE_SUCK{205};
inline constexpr Number EXERCISE_SWEAR{206};
inline constexpr Number EXERCISE_SYS{207};

}  // namespace Cmd
