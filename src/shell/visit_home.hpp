#pragma once

#include "net/player_requests.hpp"
#include "shell/session.hpp"

// Goes to another player's home, behind clouds. What lies over the running one leaves with them. `visitType`
// tells whose neighbours come next; 0: anybody's.
void visitHome(Session& session, const Visit& visit, const Life& owner, int visitType = 0);
