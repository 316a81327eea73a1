#pragma once

#include "core/event_manager.hpp"

namespace Hub {

// A fight that is only watched begins and ends over the screen that asked for it.
inline constexpr HubEvent<> auto_fight_begin{"auto_fight_begin"};
inline constexpr HubEvent<> auto_fight_end{"auto_fight_end"};

}  // namespace Hub
