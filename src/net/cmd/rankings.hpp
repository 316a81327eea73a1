#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Ranking
inline constexpr Number RANK{3001};

}  // namespace Cmd
