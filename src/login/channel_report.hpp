#pragma once

#include "shell/session.hpp"

// Channels want to know who plays: told when a player enters the game and when a character was made.
enum class PlayerNews { entered, created };
void reportPlayer(const Session& session, PlayerNews news);
