#pragma once

#include "core/time_utils.hpp"

class Session;

// What the phone tells a player who is elsewhere when something of his is done.
namespace Reminder {

enum Kind { practice = 1, furnace = 2 };  // rows of ConfigNotification

// In so many seconds; the last call counts.
void set(const Session& session, Kind kind, Seconds seconds);
void cancel(Kind kind);

}  // namespace Reminder
