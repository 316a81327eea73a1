#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Praise and charm
inline constexpr Number LIKE{1801};
inline constexpr Number INVITE_LIKE{1802};
inline constexpr Number PICK_GLAMOUR{1803};
inline constexpr Number GET_LIKE{1804};

// Home boxes and gifts
inline constexpr Number OPEN_BOX{2101};
inline constexpr Number OPEN_ITEM{2102};
inline constexpr Number INVITE_OPEN{2103};
inline constexpr Number DESTROY_BOX{2104};
inline constexpr Number OPEN_HONGBAO{2105};

}  // namespace Cmd
