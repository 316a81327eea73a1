#pragma once

#include "data/party_war_rules.hpp"
#include "guild/party_requests.hpp"

// The guild war as the player's guild sees it. What is known of it stands in `model.party.war`, and
// PartyEvent::changed tells that it is another.
namespace PartyWarManager {

// Sent by PartyRequests::send().
extern const PartyRequest signUp, defend, attach, detach, takeReward;

WarStatus getWarStatus(const Session& session);
bool isSignUp(const Session& session);
WarPlace getMyTongStepAndPos(const Session& session);
bool isOut(const Session& session);
// Formations may change now. Who asks in vain is told.
bool canSetMatrix(const Session& session);
bool askMatrix(Session& session);
bool needShowSignTip(const Session& session);
bool haveReward(Session& session);
// The member to whom the player lends his strength.
const PartyMember* getRoleAttached(const Session& session);

using Done = std::function<void()>;
// Fetches the bracket, and the own guild's matches of so many rounds, unless they are known already.
void loadBracket(Session& session, Life owner, Done done = {}, NetRequest how = {});
void loadMatches(Session& session, int rounds, Life owner, Done done, NetRequest how = {});
// How a formation fared in a match, as writeWarReport() tells it. It stays on the device; before it is
// fetched the player is asked.
void loadWarData(Session& session, const std::string& fightId, int formation, Life owner,
                 const std::function<void(const Json& report)>& done);
// The next piece of news of the own guild's way, if there is one by now.
void updateTongNews(Session& session, Life owner);

}  // namespace PartyWarManager
