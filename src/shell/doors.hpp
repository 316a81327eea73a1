#pragma once

#include "shell/screens.hpp"

// The screens that other features open. What follows a name tells what the arguments mean.
namespace Doors {

inline constexpr Door<> DialogAward7{"DialogAward7"};
inline constexpr Door<> DialogSetting{"DialogSetting"};
inline constexpr Door<> DialogSign{"DialogSign"};
inline constexpr Door<int> DialogAvatar{"DialogAvatar"};  // which of the player's pictures
inline constexpr Door<std::string> DialogGm{"DialogGm"};  // the player complained about
inline constexpr Door<> ChatWorld{"ChatWorld"};
inline constexpr Door<> ChatParty{"ChatParty"};
inline constexpr Door<std::string, std::string, int> ChatOther{"ChatOther"};  // id, name, sex
inline constexpr Door<> TradePanel{"TradePanel"};

inline constexpr Door<int, std::function<void()>> LackPanel{
    "LackPanel"};  // a GameConst::Lack; what follows help

}  // namespace Doors
