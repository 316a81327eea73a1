#pragma once

#include "shell/screens.hpp"

namespace Doors {

inline constexpr Door<> TradePanel{"TradePanel"};

}  // namespace Doors
