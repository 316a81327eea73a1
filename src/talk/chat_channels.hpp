#pragma once

#include "talk/chat_view.hpp"

// Everybody on the server hears it.
class ChatWorld : public ChatView {
public:
    explicit ChatWorld(Session& session);
};

// The members of the player's guild hear it.
class ChatParty : public ChatView {
public:
    explicit ChatParty(Session& session);
};

// One other player hears it. The conversation is kept on the device.
class ChatOther : public ChatView {
public:
    ChatOther(Session& session, const std::string& playerId, const std::string& name, int sex);
};
