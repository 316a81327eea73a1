#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Friends and other players
inline constexpr Number FRIEND_ADD{502};
inline constexpr Number FRIEND_DEL{503};
inline constexpr Number FRIEND_GET{504};
inline constexpr Number FRIEND_GET_LIST{505};
inline constexpr Number FRIEND_FIND{507};
inline constexpr Number FRIEND_FIND_MORE{508};
inline constexpr Number FRIEND_GET_NEAR{509};

}  // namespace Cmd
