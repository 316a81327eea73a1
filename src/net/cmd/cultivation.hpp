#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Meridians and realm
inline constexpr Number PULSE_ADD{701};
inline constexpr Number REALM_ADD{801};

// Skills
inline constexpr Number SKILL_ADD{1401};
inline constexpr Number SKILL_SET{1402};

}  // namespace Cmd
