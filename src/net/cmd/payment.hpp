#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Payment
inline constexpr Number GET_BALANCE{2501};
inline constexpr Number GET_PAY{2502};
inline constexpr Number GET_PRESENT{2503};
inline constexpr Number GET_BOOK{2504};
inline constexpr Number GET_IOS_PAY{2505};
inline constexpr Number VIVO_SIGN_PAY{2506};
inline constexpr Number MEIZU_SIGN_PAY{2507};
inline constexpr Number HUAWEI_SIGN_PAY{2508};
inline constexpr Number ALL_PAY{2509};

}  // namespace Cmd
