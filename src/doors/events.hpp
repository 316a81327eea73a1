#pragma once

#include "doors/door.hpp"

namespace Doors {

inline constexpr PanelDoor<int> ActivityPanel{GameConst::ACTIVITY_PANEL_TAG};  // 1 the notice, else the list
inline constexpr PanelDoor<> Top{GameConst::TOP_PANEL_TAG};                    // the rankings

// What the list of activities leads to.
inline constexpr PanelDoor<> Award7{GameConst::AWARD_7_TAG};
inline constexpr PanelDoor<> AwardPay{GameConst::AWARD_PAY_TAG};
inline constexpr PanelDoor<> AwardGift{GameConst::AWARD_GIFT_TAG};
inline constexpr PanelDoor<> AwardCDKey{GameConst::AWARD_CDKEY_TAG};
inline constexpr PanelDoor<> DressRewardPanel{GameConst::ACTIVITY_DRESS_TAG};
inline constexpr PanelDoor<> LevelRewardPanel{GameConst::ACTIVITY_LEVEL_TAG};
inline constexpr PanelDoor<int> UpgradeRewardPanel{GameConst::ACTIVITY_LEVEL_DRESS_TAG};  // the activity
inline constexpr PanelDoor<> WorkRewardPanel{GameConst::ACTIVITY_WORK_TAG};
inline constexpr PanelDoor<> RechargeRewardPanel{GameConst::ACTIVITY_RECHARGE_TAG};
inline constexpr PanelDoor<> ChildrensDayRewardPanel{GameConst::ACTIVITY_CHILDRENS_DAY_TAG};

inline constexpr Door<> SpotterPanel{"SpotterPanel"};  // the game of differences
inline constexpr Door<> BlowBubbles{"BlowBubbles"};
inline constexpr Door<> DialogAward7{"DialogAward7"};  // greets with the award of the day

}  // namespace Doors
