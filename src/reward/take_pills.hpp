#pragma once

#include "shell/session.hpp"

// Takes the pills that are done out of the player's furnace, whose mouth is at that place of the screen. They
// rise from there; the great ones, and one that nobody has expected, he can boast of. `taken` runs when they
// are his.
void takePills(Session& session, Vec2 mouth, std::function<void()> taken, const Life& owner);
