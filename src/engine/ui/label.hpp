#pragma once

#include "engine/gfx/text.hpp"
#include "engine/scene/node.hpp"

// Adds a text whose upper left corner is given.
void drawText(Mesh& mesh, const TextLayout& layout, const TextStyle& style, Color color, Color outlineColor,
              Vec2 corner, float opacity = 255);

struct Shadow {
    Color color = black;
    float opacity = 0;
    Vec2 offset{1, -1};
};

// A text. Its size is right as soon as it is set, also before it was ever on stage.
class Label : public Node {
public:
    explicit Label(const std::string& text = "", float fontSize = 20, Color color = white);

    void setText(const std::string& text);
    const std::string& text() const { return content; }
    void setFont(const std::string& font);  // the empty name is the usual font
    void setFontSize(float size);
    void setTextColor(Color color);
    Color textColor() const { return fill; }
    void setAlign(Align align);
    void setOutline(Color color, float width);
    void setShadow(const Shadow& shadow);
    void setLineSpacing(float spacing);
    // Breaks lines at this width and grows downwards; 0 never breaks.
    void setWrapWidth(float width);
    // A fixed box: the text breaks at its width and stands at the top, in the middle (0.5) or at the foot
    // (1). A size of 0 is free again.
    void setBox(Size size, float vertical = 0);
    void setSize(Size size) override { setBox(size, boxAlign); }
    // One line in a fixed box that gets smaller letters when it would not fit.
    void setFits(bool fits);

    const TextStyle& style() const { return textStyle; }
    int lines() const { return layout.lines; }

protected:
    Label(const Label&) = default;
    NodeRef copy() const override { return NodeRef(new Label(*this)); }
    void build(Mesh& mesh) override;

private:
    void arrange();

    std::string content;
    TextStyle textStyle;
    TextLayout layout;
    Color fill = white, outlineColor = black;
    Shadow shadow;
    Size box;
    float boxAlign = 0;
    bool fits = false;
    float shownSize = 0;  // of the letters, after fitting
};
