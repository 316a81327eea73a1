#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Market
inline constexpr Number TRADE_CREATE{3201};
inline constexpr Number TRADE_SEARCH{3202};
inline constexpr Number TRADE_BUY{3203};
inline constexpr Number TRADE_PICK{3204};
inline constexpr Number TRADE_SELF{3205};
inline constexpr Number TRADE_RECREATE{3206};
inline constexpr Number TRADE_BASE{3207};

}  // namespace Cmd
