#pragma once

#include <string>

// What a player does but so often a day, as Player::countToday() calls it where several ask for it.
namespace Today {
inline constexpr const char *infusion = "infuse", *picking = "pick";  // at the guild's peaches

// To another player, by his id. A charm counts 1 when it lies there and 2 when it is taken.
inline std::string like(const std::string& playerId) { return "like " + playerId; }
inline std::string charm(const std::string& playerId) { return "charm " + playerId; }
inline std::string box(const std::string& playerId) { return "box " + playerId; }
inline std::string robbery(const std::string& playerId, int slot) {
    return "rob " + std::to_string(slot) + playerId;
}
}  // namespace Today
