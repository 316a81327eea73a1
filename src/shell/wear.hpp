#pragma once

#include <functional>

#include "shell/session.hpp"

// Put a piece of equipment on, in place of what the player wears there, or take it off. The player is told
// what that changes; `done` runs when it has happened.
void equipDress(Session& session, int piece, std::function<void()> done, Life owner);
void equipUnDress(Session& session, int piece, std::function<void()> done, Life owner);
