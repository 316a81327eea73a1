#pragma once

#include "talk/chat_voice.hpp"

// Fills the row of one line: its half "ly_m" when the player wrote it, else "ly_h". Names, sexes and the band
// with the day are shown where the row has them.
void showChatLine(Session& session, Node& row, const Message& message, VoicePlayer& voices);
// A new line fades in, and its bubble springs from the side of who speaks.
void runInChatLine(Node& row);
