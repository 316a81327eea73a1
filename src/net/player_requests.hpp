#pragma once

#include "net/net_manager.hpp"

// Requests about other players that several screens make.

// Opens a player's card.
void playerInfoReq(NetManager& net, const std::string& playerId);

// Releases a sealed player and takes what the seal has earned. Asks first when there is more to come. `done`
// hears the answer, whatever it is.
void sealEndReq(NetManager& net, Model& model, const Captive& captive,
                std::function<void(const Reply& reply)> done, Life owner);
