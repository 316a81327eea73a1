#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Chat and message lists
inline constexpr Number SEND_PUB_MEG{1201};
inline constexpr Number GET_PUB_MEG{1202};
inline constexpr Number GET_ALL_PRI_MEG{1203};
inline constexpr Number GET_ONE_PRI_MEG{1204};
inline constexpr Number SEND_PRI_MEG{1205};
inline constexpr Number DEL_PRI_MEG{1206};
inline constexpr Number GET_FEED_MEG{1207};
inline constexpr Number GET_ONE_PUB_MEG{1208};
inline constexpr Number GET_MEG{1209};
inline constexpr Number SEND_TONG_MEG{1210};

}  // namespace Cmd
