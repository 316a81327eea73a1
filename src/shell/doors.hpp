#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "shell/reward.hpp"
#include "shell/screens.hpp"

struct OtherPlayer;

// The screens that other features open over everything else. The types are what a screen is opened with; the
// words behind tell what that means. Rows of tables go by their id.
namespace Doors {

// Where the sign-in leads.
inline constexpr SceneDoor HomeScene{"HomeScene"};
inline constexpr SceneDoor GuideScene{"GuideScene"};  // the first steps of a new player

using Closed = std::function<void()>;  // runs when the screen has closed

// Persons and messages
inline constexpr Door<std::shared_ptr<const OtherPlayer>> RoleInfo{"RoleInfo"};  // a player's card
inline constexpr Door<std::string, std::string, int> ChatOther{"ChatOther"};     // id, name, sex
inline constexpr Door<> ChatWorld{"ChatWorld"};
inline constexpr Door<> ChatParty{"ChatParty"};
inline constexpr Door<> ChatList{"ChatList"};  // private messages
inline constexpr Door<> MsgInvite{"MsgInvite"};
inline constexpr Door<> MsgNews{"MsgNews"};
inline constexpr Door<> DialogSetting{"DialogSetting"};
inline constexpr Door<> DialogSign{"DialogSign"};
inline constexpr Door<int> DialogAvatar{"DialogAvatar"};  // which of the player's pictures
inline constexpr Door<std::string> DialogGm{"DialogGm"};  // the player complained about

// Goods and rewards
inline constexpr Door<int, Closed> LackPanel{"LackPanel"};  // a GameConst::Lack; runs when it has helped
inline constexpr Door<int, Closed> DialogBuyItem{"DialogBuyItem"};  // goods
inline constexpr Door<int> DialogBuyAttire{"DialogBuyAttire"};      // goods
inline constexpr Door<int> DialogSellItem{"DialogSellItem"};        // the stack in the bag
inline constexpr Door<std::vector<Reward>, Closed> DialogAward{"DialogAward"};
inline constexpr Door<> DialogAward7{"DialogAward7"};
inline constexpr Door<> TradePanel{"TradePanel"};
inline constexpr Door<int> DialogInvite{"DialogInvite"};  // the command that invites the chosen friends
inline constexpr Door<int, std::vector<Reward>> DialogShare{
    "DialogShare"};  // a GameConst::Share, what was won

// Guild and estate
inline constexpr Door<> PartyMainUI{"PartyMainUI"};
inline constexpr Door<> PartyJoinUI{"PartyJoinUI"};
inline constexpr Door<int> MiningUI{"MiningUI"};  // the slot shown first
inline constexpr Door<> RobUI{"RobUI"};

// What the home hosts: see GameScene. They hear with setParams() what to show.
inline constexpr Door<> PveMapScene{"PveMapScene"};
inline constexpr Door<> ArenaScene{"ArenaScene"};
inline constexpr Door<> OtherScene{"OtherScene"};
inline constexpr Door<> SealInMainUI{"SealInMainUI"};  // the seal on the player; listens to HomeEvent

// Practice
inline constexpr Door<> ExeTypePanel{"ExeTypePanel"};  // how long to practise
inline constexpr Door<> ExeTipPanel{"ExeTipPanel"};    // how it goes

}  // namespace Doors
