#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Items, dress, weapon and equipment
inline constexpr Number VIEW_ITEMS{601};
inline constexpr Number BUY_ITEM{602};
inline constexpr Number PICK_ITEM{603};
inline constexpr Number SELL_ITEM{604};
inline constexpr Number USE_DRESS{605};
inline constexpr Number ADD_DRESS{606};
inline constexpr Number IMPROVE{607};
inline constexpr Number BUY_EXE{608};
inline constexpr Number USE_ITEM{609};
inline constexpr Number USE_TIME_ITEM{610};
inline constexpr Number RENAME{612};
inline constexpr Number EQUIP_IMPROVE{613};
inline constexpr Number EQUIP_DRESS{614};
inline constexpr Number EQUIP_UNDRESS{615};
inline constexpr Number EQUIP_WASH{616};
inline constexpr Number EQUIP_WASH_SAVE{617};
inline constexpr Number EQUIP_EXPLAIN{618};
inline constexpr Number EQUIP_MAKE{619};
inline constexpr Number EQUIP_MAKE_HELP{620};
inline constexpr Number EQUIP_MAKE_INVITE{621};
inline constexpr Number EQUIP_MAKE_VIEW{622};

}  // namespace Cmd
