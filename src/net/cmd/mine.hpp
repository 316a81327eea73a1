#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Mining
inline constexpr Number COAL_FLUSH{2901};
inline constexpr Number COAL_START{2902};
inline constexpr Number COAL_END{2903};
inline constexpr Number COAL_HELP{2904};
inline constexpr Number COAL_INVITE{2905};
inline constexpr Number COAL_ADD{2906};
inline constexpr Number COAL_VIEW{2907};
inline constexpr Number COAL_FIGHT{2908};
inline constexpr Number COAL_FIGHT_VIEW{2909};
inline constexpr Number COAL_FIND{2910};

}  // namespace Cmd
