#pragma once

#include "shell/session.hpp"

namespace PartyEvent {

// What is known of the player's guild, or of one in the list, is another.
inline constexpr Event<> changed{"party_changed"};

}  // namespace PartyEvent

// What players ask of a guild: one row for each request.
struct PartyRequest {
    Cmd::Number command;
    const char* question;  // text key; asked first, about a name if one is given. None: nothing is asked
    const char* done;      // text key; said at the end
    // Keeps what is known in step with the answer.
    void (*apply)(Model& model, const Json& sent, const Json& reply);
};

namespace PartyRequests {

extern const PartyRequest found, join, accept, refuse, dismiss, leave, appoint, relieve, handOver, edit, rise,
    donate, infuse, pick;

// `done` hears the answer, when the server has carried it out; `refused` runs when it said no and no why.
void send(Session& session, const PartyRequest& request, const Json& message, Life owner,
          std::function<void(const Json& reply)> done = {}, const std::string& name = "",
          std::function<void()> refused = {});

using Done = std::function<void()>;
// The guild, its members (unless they were fetched lately), its peaches; `how` may be quietly().
void loadParty(Session& session, Life owner, Done done = {}, NetRequest how = {});
void loadMembers(Session& session, bool again, Life owner, Done done = {}, NetRequest how = {});
void loadPeachs(Session& session, Life owner, Done done = {}, NetRequest how = {});
// Asks a guild to take the player in.
void apply(Session& session, int tongId, Life owner, Done done = {});

}  // namespace PartyRequests
