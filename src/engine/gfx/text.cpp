#include "engine/gfx/text.hpp"

#include "core/utf8.hpp"

// Chinese may be broken anywhere; Latin words and numbers stay whole where they can.
static bool isWordPart(char32_t character) { return character > ' ' && character < 0x2E80; }
// These do not begin a line.
static bool closes(char32_t character) {
    return std::u32string_view(U"，。！？；：、）》】”’…,.!?;:)%").find(character) !=
           std::u32string_view::npos;
}

static TextLayout breakText(Fonts& fonts, std::string_view text, const TextStyle& style, float most,
                            float filled) {
    struct Line {
        size_t first, end;
        float width;
    };
    Font& font = fonts.get(style.font);
    TextLayout layout;
    std::vector<float> advances;
    std::vector<Line> lines;
    size_t lineStart = 0, wordStart = 0;
    float width = filled, wordWidth = 0;
    const auto endLine = [&](size_t end, float lineWidth) { lines.push_back({lineStart, end, lineWidth}); };

    while (!text.empty()) {
        const char32_t character = UTF8::next(text);
        const size_t index = layout.letters.size();
        if (character == '\n') {
            endLine(index, width);
            lineStart = wordStart = index;
            width = wordWidth = 0;
            continue;
        }
        if (character == '\r') continue;
        const float advance = font.advance(character, style.size);
        const bool joins =
            index > lineStart &&
            (closes(character) || (isWordPart(character) && isWordPart(layout.letters.back().character)));
        if (!joins) {
            wordStart = index;
            wordWidth = 0;
        }
        const auto holdsSome = [&](size_t end) { return end > lineStart || (lines.empty() && filled > 0); };
        if (most > 0 && width + advance > most + 0.01f && holdsSome(index) && character != ' ') {
            if (holdsSome(wordStart)) {  // the whole word goes to the next line
                endLine(wordStart, width - wordWidth);
                lineStart = wordStart;
                width = wordWidth;
            }
            if (width + advance > most + 0.01f && index > lineStart) {  // it is wider than a line
                endLine(index, width);
                lineStart = wordStart = index;
                width = wordWidth = 0;
            }
        }
        layout.letters.push_back({character, {}, 0});
        advances.push_back(advance);
        width += advance;
        wordWidth += advance;
    }
    endLine(layout.letters.size(), width);

    for (const Line& line : lines) layout.size.width = std::max(layout.size.width, line.width);
    const float ascent = font.ascent(style.size), height = ascent + font.descent(style.size);
    const float room = style.wrapWidth > 0 ? std::max(style.wrapWidth, layout.size.width) : layout.size.width;
    float y = ascent;
    for (int number = 0; const Line& line : lines) {
        float x = style.align == Align::left     ? 0
                  : style.align == Align::center ? (room - line.width) / 2
                                                 : room - line.width;
        for (size_t i = line.first; i < line.end; ++i) {
            layout.letters[i].pen = {x, y};
            layout.letters[i].line = number;
            x += advances[i];
        }
        y += height + style.lineSpacing;
        ++number;
    }
    layout.lines = int(lines.size());
    layout.size.height = float(lines.size()) * (height + style.lineSpacing) - style.lineSpacing;
    if (style.wrapWidth > 0 && style.align != Align::left) layout.size.width = room;
    return layout;
}

// How many lines end where a reader pauses.
static int pauses(const TextLayout& layout) {
    int count = 0;
    for (size_t i = 0; i + 1 < layout.letters.size(); ++i)
        count += layout.letters[i].line != layout.letters[i + 1].line && closes(layout.letters[i].character);
    return count;
}

TextLayout layoutText(Fonts& fonts, std::string_view text, const TextStyle& style, float filled) {
    TextLayout layout = breakText(fonts, text, style, style.wrapWidth, filled);
    if (style.align != Align::center || layout.lines == 1) return layout;
    // Lines of about one length: else the last one may be a single sign.
    const float step = std::max(style.size / 2, style.wrapWidth / 100);  // a layout may ask for any size
    for (float width = style.wrapWidth; width > style.wrapWidth / 2; width -= step) {
        TextLayout narrower = breakText(fonts, text, style, width, filled);
        if (narrower.lines > layout.lines) break;
        if (pauses(narrower) >= pauses(layout)) layout = std::move(narrower);
    }
    return layout;
}
