#include "shell/rich_label.hpp"

#include <algorithm>

#include "engine/engine.hpp"
#include "engine/ui/image.hpp"

// In front of a sign that marks something, it makes the sign a plain one.
static constexpr char plainSign = '\x01';

static bool isDigit(char c) { return c >= '0' && c <= '9'; }
static bool isHexDigit(char c) { return isDigit(c) || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); }
static bool isNameSign(char c) {
    return isDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

// The length of the mark at the start of the text; 0 when there is none.

static size_t colorMark(std::string_view text) {
    return text.size() >= 8 && text[0] == '#' && (text[1] == 'c' || text[1] == 'C') &&
                   std::all_of(text.begin() + 2, text.begin() + 8, isHexDigit)
               ? 8
               : 0;
}

static size_t imageMark(std::string_view text) {
    if (text.size() < 4 || text[0] != '#' || (text[1] != 'i' && text[1] != 'I')) return 0;
    size_t end = 2;
    while (end < text.size() && isNameSign(text[end])) ++end;
    // A colour may begin where the picture's name would end.
    const bool closed = end > 2 && end < text.size() && text[end] == '#' && !colorMark(text.substr(end));
    return closed ? end + 1 : 0;
}

static size_t emoticonMark(std::string_view text) {
    if (text.size() < 4 || text[0] != '/' || !std::all_of(text.begin() + 1, text.begin() + 4, isDigit))
        return 0;
    const std::string_view number = text.substr(1, 3);
    return number >= "001" && number <= "092" ? 4 : 0;
}

std::vector<RichPart> parseRichText(std::string_view text, Color color) {
    std::vector<RichPart> parts;
    const auto addText = [&](char c) {
        if (parts.empty() || parts.back().kind != RichPart::text || !(parts.back().color == color))
            parts.push_back({RichPart::text, "", color});
        parts.back().content += c;
    };
    while (!text.empty()) {
        size_t length = 1;
        if (text[0] == plainSign && text.size() > 1) {
            addText(text[1]);
            length = 2;
        } else if (const size_t mark = colorMark(text)) {
            color = colorFromHex(text.substr(2, 6));
            length = mark;
        } else if (const size_t image = imageMark(text)) {
            const std::string path = "pic/" + std::string(text.substr(2, image - 3)) + ".png";
            if (engine().pictures.exists(path)) parts.push_back({RichPart::image, path, white});
            length = image;
        } else if (const size_t emoticon = emoticonMark(text)) {
            parts.push_back({RichPart::emoticon,
                             "ui/ui_res/emoticon/a" + std::string(text.substr(1, 3)) + ".png", white});
            length = emoticon;
        } else {
            addText(text[0]);
        }
        text.remove_prefix(length);
    }
    return parts;
}

std::string plainText(std::string_view text) {
    std::string plain;
    for (const char c : text) {
        if (c == '#' || c == '/') plain += plainSign;
        if (c != plainSign) plain += c;
    }
    return plain;
}

RichLabel::RichLabel(const std::string& text, float fontSize, Color color) : defaultColor(color) {
    style.size = fontSize;
    setString(text);
}

void RichLabel::setString(const std::string& text) {
    if (text.empty()) return;
    clear();
    for (const RichPart& part : parseRichText(text, defaultColor)) {
        if (part.kind == RichPart::text) {
            addText(part.content, style, part.color);
        } else {
            auto picture = make<Image>(part.content);
            if (part.kind == RichPart::emoticon) picture->setScale(animScale);
            addNode(picture);
        }
    }
}
