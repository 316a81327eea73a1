#pragma once

#include "net/net_manager.hpp"

// Requests about other players that several screens make.

// Opens a player's card.
void playerInfoReq(NetManager& net, const std::string& playerId);

// Releases a sealed player and takes what the seal has earned. Asks first when there is more to come. `done`
// hears the answer, whatever it is.
void sealEndReq(NetManager& net, Model& model, const Captive& captive,
                std::function<void(const Reply& reply)> done, Life owner);

// A visit to another player's home.
struct Visit {
    std::string otherId;
    int type = 2;  // from a list of friends or a player's card; 5: of guild members, 0: within these
    int site = 0;  // 1 leads on to the home before that one, 2 to the one after it
    int partyMemberIndex = 0;  // the place among the guild's members
    std::string msgId = {};    // the invitation that it answers
};
// `arrived` gets the owner of the home; `failed` runs when there is nothing to see.
void visitOtherHome(NetManager& net, Model& model, const Visit& visit,
                    std::function<void(std::shared_ptr<const OtherPlayer> home)> arrived,
                    std::function<void()> failed, const Life& owner);
