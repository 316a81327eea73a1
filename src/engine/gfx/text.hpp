#pragma once

#include <string>
#include <vector>

#include "engine/gfx/fonts.hpp"

enum class Align { left, center, right };

struct TextStyle {
    std::string font = "fonts/fzhj.ttf";
    float size = 20;
    Align align = Align::left;
    float wrapWidth = 0;    // 0: only as the text says
    float lineSpacing = 0;  // added between lines
    float outline = 0;      // pixels round the letters

    bool operator==(const TextStyle&) const = default;
};

// A text cut into lines. It is measured without a window and long before it is shown.
struct TextLayout {
    struct Letter {
        char32_t character;
        Vec2 pen;  // on the base line, from the upper left corner of the text, y downwards
        int line;
    };
    std::vector<Letter> letters;
    Size size;
    int lines = 0;
};

// Lines in the middle get about the same length, and end where a reader pauses if they can.
// `filled` is the part of the first line that something else takes.
TextLayout layoutText(Fonts& fonts, std::string_view text, const TextStyle& style, float filled = 0);
