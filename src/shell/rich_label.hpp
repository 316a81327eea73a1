#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/rich_text.hpp"

// One part of a text with marks in it.
struct RichPart {
    enum Kind { text, image, emoticon } kind = text;
    std::string content;  // the text, or the picture's path
    Color color;

    bool operator==(const RichPart&) const = default;
};

// Reads the marks: "#cFF9900" colours what follows, "#iNAME#" shows a picture of pic/ if there is one, "/001"
// to "/092" an emoticon. Everything else is text.
std::vector<RichPart> parseRichText(std::string_view text, Color color);
// The same text without its marks' meaning: for names of players and guilds within a rich text.
std::string plainText(std::string_view text);

// A text with colours, pictures and emoticons. It lies on one line until it gets a wrap width.
class RichLabel : public RichText {
public:
    explicit RichLabel(const std::string& text = "", float fontSize = 24, Color color = black);

    // The empty text changes nothing.
    void setString(const std::string& text);
    // These show with the next text.
    void setDefaultColor(Color color) { defaultColor = color; }
    void setAnimScale(float scale) { animScale = scale; }
    void setFont(const std::string& font) { style.font = font; }
    void setFontSize(float size) { style.size = size; }

protected:
    RichLabel(const RichLabel&) = default;
    NodeRef copy() const override { return NodeRef(new RichLabel(*this)); }

private:
    TextStyle style;
    Color defaultColor;
    float animScale = 0.8f;  // of emoticons
};
