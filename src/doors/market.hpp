#pragma once

#include "doors/door.hpp"

struct OtherPlayer;

namespace Doors {

inline constexpr Door<> TradePanel{"TradePanel"};
// What a visited player sells.
inline constexpr Door<std::shared_ptr<const OtherPlayer>> TradeOtherShop{"TradeOtherShop"};

}  // namespace Doors
