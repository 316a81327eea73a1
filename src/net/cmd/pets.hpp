#pragma once

#include "net/cmd.hpp"

namespace Cmd {

// Pets
inline constexpr Number PET_FLUSH{1601};
inline constexpr Number PET_GET{1602};
inline constexpr Number ROLE_SET{1701};
inline constexpr Number ROLE_GET{1702};
inline constexpr Number ROLE_DEL{1703};
inline constexpr Number ROLE_OPEN_SITE{1704};
inline constexpr Number ROLE_FLUSH_SKILL{1705};
inline constexpr Number ROLE_SKILL{1706};
inline constexpr Number ROLE_MERGE{1707};
inline constexpr Number ROLE_STAR{1708};
inline constexpr Number ROLE_SMR{1709};

}  // namespace Cmd
