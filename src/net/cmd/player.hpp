#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Player and sign-in
inline constexpr Number HEART_BEAT{1};
inline constexpr Number PLAYER_LOGIN{2};
inline constexpr Number PLAYER_CREATE{3};
inline constexpr Number PLAYER_GET_SELF{4};
inline constexpr Number QQ_PLAYER_LOGIN{5};
inline constexpr Number PLAYER_OTHER{13};
inline constexpr Number PLAYER_SIMPLE_OTHER{14};
inline constexpr Number PLAYER_SIGN{15};
inline constexpr Number HV_PLAYER_LOGIN{16};
inline constexpr Number WX_PLAYER_LOGIN{17};
inline constexpr Number PLAYER_CREATE_1{18};
inline constexpr Number VIVO_PLAYER_LOGIN{19};
inline constexpr Number YOUXIN_PLAYER_LOGIN{20};
inline constexpr Number Player_TEST_LOGIN{22};
inline constexpr Number Player_TEST_CREATE{23};
inline constexpr Number player_TEST_NAME{24};
inline constexpr Number Player_TEST_PW{25};
inline constexpr Number OPPO_PLAYER_LOGIN{30};
inline constexpr Number HUAWEI_PLAYER_LOGIN{31};
inline constexpr Number MEIZU_PLAYER_LOGIN{32};
inline constexpr Number XIAOMI_PLAYER_LOGIN{33};
inline constexpr Number CHANNEL_PLAYER_LOGIN{34};
inline constexpr Number PLAYER_RIGHT{100};

// Avatars
inline constexpr Number IMG_SET{2601};
inline constexpr Number IMG_DEL{2602};
inline constexpr Number IMG_REFLESH{2603};

// Administration
inline constexpr Number ADMIN_FRIEND_CHANGE{9000};
inline constexpr Number ADMIN_EXERCISE_CHANGE{9001};
inline constexpr Number ADMIN_TONG_FIGHT{9127};

}  // namespace Cmd
