#pragma once

// What friends are good for. Charm comes from likes, within the limits of a day.
namespace FriendRules {
inline constexpr int mostFriends = 100;
inline constexpr int likesADay = 10;       // that bring something to the one who likes
inline constexpr int charmForLike = 5;     // for him
inline constexpr int mostCharmADay = 100;  // from being liked
}  // namespace FriendRules
