#pragma once

#include "net/net_manager.hpp"

// Puts what the answer to a command holds into the player's lists, and counts its messages. False when the
// sender is not to hear of it.
bool takeReply(Model& model, int code, Reply& reply);
