#pragma once

#include "doors/door.hpp"

struct OtherPlayer;

namespace Doors {

inline constexpr Door<> TradePanel{"TradePanel"};
// What a visited player sells, and what is done when nothing of it is left.
inline constexpr Door<std::shared_ptr<const OtherPlayer>, std::function<void()>> TradeOtherShop{
    "TradeOtherShop"};

}  // namespace Doors
