#pragma once

#include "data/message.hpp"

// Measures a chat line's bubble, once, and keeps the result with the message. `isMy` when the player wrote
// it.
const Message::Bubble& chatBubble(const Message& message, bool isMy);

// How the text in it is written.
inline constexpr float chatFontSize = 26;
inline constexpr float chatEmoticonScale = 0.6f;
inline constexpr float chatWrapWidth = 368;
// The band above the first line of a day.
inline constexpr float chatDateHeight = 40;
