#pragma once

// What is bought and exchanged in numbers.
namespace ShopRules {
inline constexpr int silver = 1, silverPack = 10'000;  // the item, and how much one of it is
inline constexpr int silverPacksADay = 50;
inline constexpr int mostAtOnce = 200;
}  // namespace ShopRules
