#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Gifts, rewards and activities
inline constexpr Number GIFTBAG_OPEN{1001};
inline constexpr Number REWARD_OPEN{1002};
inline constexpr Number CDKEY_OPEN{1003};
inline constexpr Number SHARE_REWARD{1004};
inline constexpr Number ACTIVE_REWARD{1008};
inline constexpr Number ACTIVE_RECHANGE{1009};
inline constexpr Number ACTIVE_GET_NUM{1010};
inline constexpr Number ACTIVE_ACTIVE_NUM{1011};
inline constexpr Number ACTIVE_UP_PAO{1012};
inline constexpr Number ACTIVE_CHUO_PAO{1013};
inline constexpr Number ACTIVE_USE_XHJ{1014};
inline constexpr Number ACTIVE_FIGHT_XHJ{1015};
inline constexpr Number ACTIVE_ZC_START{1016};
inline constexpr Number ACTIVE_ZC_END{1017};

}  // namespace Cmd
