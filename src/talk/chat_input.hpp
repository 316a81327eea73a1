#pragma once

#include "engine/ui/text_field.hpp"
#include "shell/session.hpp"

// The line that the player writes: in the chat's own field or, on a device without a keyboard, in its text
// box when he has chosen that in the settings.
class ChatInput {
public:
    // `entered` runs when he presses Return.
    ChatInput(Session& session, TextField& field, std::function<void()> entered);

    // The chat stands open, or is left.
    void open();
    void close();
    void hideKeyboard();

    // What is to be sent, with what an input method still holds.
    std::string finish();
    // It was sent. What he has written on since stays.
    void sent(const std::string& text);
    // For who writes into it as well; none while the device's box is there.
    TextField* ownField() const { return isOpenInput ? nullptr : &field; }

private:
    Session& session;
    TextField& field;
    const bool isOpenInput;
};
