#pragma once

#include "engine/ui/image.hpp"
#include "shell/rich_label.hpp"
#include "shell/session.hpp"

// The newest line of the world's chat, above the bottom bar. A tap opens the chat.
class WorldChatLine : public Image {
public:
    explicit WorldChatLine(Session& session);

    // Begins to ask for it now and then, or ends that and hides.
    void follow(bool on);

private:
    void pollWorldChat();
    void showFirst();

    Session& session;
    RichLabel& text;
    bool polls = false;
};
