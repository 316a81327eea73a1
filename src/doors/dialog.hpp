#pragma once

#include <functional>
#include <string>
#include <vector>

#include "doors/door.hpp"

struct Reward;

namespace Doors {

using Closed = std::function<void()>;  // runs when the screen has closed

inline constexpr Door<> DialogSetting{"DialogSetting"};
inline constexpr Door<> DialogSign{"DialogSign"};
inline constexpr Door<int> DialogAvatar{"DialogAvatar"};  // which of the player's pictures
inline constexpr Door<std::string> DialogGm{"DialogGm"};  // the player complained about

// Goods go by their id, as the rows of all tables do.
inline constexpr Door<int, Closed> DialogBuyItem{"DialogBuyItem"};
inline constexpr Door<int> DialogBuyAttire{"DialogBuyAttire"};
inline constexpr Door<int, Closed> DialogExchangeItem{"DialogExchangeItem"};
inline constexpr Door<int, Closed> DialogExchangeAttire{"DialogExchangeAttire"};
// And the tab of the guild's shop: 1 for contribution, 2 for the score of the war.
inline constexpr Door<int, int, Closed> DialogPartyItem{"DialogPartyItem"};
inline constexpr Door<int> DialogSellItem{"DialogSellItem"};  // the stack in the bag
inline constexpr Door<std::vector<Reward>, Closed> DialogAward{"DialogAward"};
inline constexpr Door<int> DialogInvite{"DialogInvite"};  // the command that invites the chosen friends
// The same for the mine: the slot, and the ids of those who help there already.
inline constexpr Door<int, std::vector<std::string>> MiningInvite{"MiningInvite"};
// A GameConst::Share; the level, the floor or the arena's award; the pills that were won.
inline constexpr Door<int, int, std::vector<Reward>> DialogShare{"DialogShare"};

}  // namespace Doors
