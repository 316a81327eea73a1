#pragma once

#include "doors/talk.hpp"
#include "shell/session.hpp"

// Where something waits for the player: what red dots, marks and bubbles tell. Rooms that do not exist yet
// are silent.
namespace Waiting {

// Rooms of messages, each with its mark.
struct MessageRoom {
    Door<> door;
    bool Marks::*isNew;
};
inline constexpr MessageRoom privateTalk{Doors::ChatList, &Marks::needUpdateTalkPrivate},
    invitations{Doors::MsgInvite, &Marks::needUpdateMsgInvite},
    news{Doors::MsgNews, &Marks::needUpdateMsgNews};
bool messages(const Session& session, const MessageRoom& room);
bool anyMessages(const Session& session);

bool dailyTasks(const Session& session);  // until the player has looked
bool taskRewards(const Session& session);
bool activityRewards(const Session& session);
bool minerals(const Session& session);
bool friendRequests(const Session& session);
bool guildRequests(const Session& session);
bool warSignUp(const Session& session);

}  // namespace Waiting
