#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Guild and guild war
inline constexpr Number TONG_DISSOLVE{3010};
inline constexpr Number TONG_CREAT{3101};
inline constexpr Number TONG_APPLY{3102};
inline constexpr Number TONG_AGREE{3103};
inline constexpr Number TONG_MAIN{3104};
inline constexpr Number TONG_FIND{3105};
inline constexpr Number TONG_LIST{3106};
inline constexpr Number TONG_APPLY_LIST{3107};
inline constexpr Number TONG_FIRE{3108};
inline constexpr Number TONG_BROAD{3109};
inline constexpr Number TONG_LEAVE{3111};
inline constexpr Number List_MEMBERS{3112};
inline constexpr Number INVITE_REPLY_TONG{3113};
inline constexpr Number INVITE_ADD_TONG{3114};
inline constexpr Number TONG_UP_LEVEL{3115};
inline constexpr Number TONG_UP_POSTION{3116};
inline constexpr Number TONG_WANG_POSTION{3117};
inline constexpr Number TONG_DONATE{3118};
inline constexpr Number TONG_GOODS{3119};
inline constexpr Number TONG_PEACH_LIST{3120};
inline constexpr Number TONG_PEACH_LING{3121};
inline constexpr Number TONG_PEACH_PICK{3122};
inline constexpr Number TONG_FIGHT_ENROLL{3123};
inline constexpr Number TONG_FIGHT_DEFEND{3124};
inline constexpr Number TONG_FIGHT_LIST{3125};
inline constexpr Number TONG_FIGHT_AWARD{3126};
inline constexpr Number TONG_FIGHT_APPEND{3127};
inline constexpr Number TONG_GOODS_SCORE{3128};

}  // namespace Cmd
