#include "engine/ui/label.hpp"

#include <cmath>

#include "engine/engine.hpp"

void drawText(Mesh& mesh, const TextLayout& layout, const TextStyle& style, Color color, Color outlineColor,
              Vec2 corner, float opacity) {
    Font& font = engine().fonts.get(style.font);
    // Letters lie on whole pixels of the device, which keeps them sharp.
    const float scale = engine().fonts.scale();
    const auto whole = [scale](float place) { return std::round(place * scale) / scale; };
    const auto draw = [&](float outline, Color tint) {
        for (const TextLayout::Letter& letter : layout.letters) {
            const Glyph& glyph = font.glyph(letter.character, style.size, outline);
            if (!glyph.region) continue;
            const Region& region = *glyph.region;
            const float x = whole(corner.x + letter.pen.x) + glyph.left,
                        top = whole(corner.y - letter.pen.y) + glyph.top;
            mesh.add(region.texture, {x, top - glyph.height, glyph.width, glyph.height}, region.u0, region.v0,
                     region.u1, region.v1, tint, opacity);
        }
    };
    if (style.outline > 0) draw(style.outline, outlineColor);
    draw(0, font.isColored() ? white : color);
}

Label::Label(const std::string& text, float fontSize, Color color) : content(text), fill(color) {
    setAnchor({0.5f, 0.5f});
    textStyle.size = fontSize;
    arrange();
}

void Label::arrange() {
    TextStyle style = textStyle;
    if (box.width > 0) style.wrapWidth = fits ? 0 : box.width;
    layout = layoutText(engine().fonts, content, style);
    if (fits && box.width > 0 && layout.size.width > box.width) {
        style.size = std::floor(style.size * box.width / layout.size.width);
        layout = layoutText(engine().fonts, content, style);
    }
    shownSize = style.size;
    Node::setSize(
        {box.width > 0 ? box.width : layout.size.width, box.height > 0 ? box.height : layout.size.height});
    invalidate();
}

void Label::build(Mesh& mesh) {
    TextStyle style = textStyle;
    style.size = shownSize;
    Vec2 corner{0, size().height};
    if (box.height > 0) corner.y -= (box.height - layout.size.height) * boxAlign;
    if (fits && style.align != Align::left)
        corner.x = (size().width - layout.size.width) * (style.align == Align::center ? 0.5f : 1);
    if (shadow.opacity > 0)
        drawText(mesh, layout, style, shadow.color, shadow.color, corner + shadow.offset, shadow.opacity);
    drawText(mesh, layout, style, fill, outlineColor, corner);
}

void Label::setText(const std::string& text) {
    if (text == content) return;
    content = text;
    arrange();
}

void Label::setFont(const std::string& font) {
    textStyle.font = font;
    arrange();
}

void Label::setFontSize(float size) {
    textStyle.size = size;
    arrange();
}

void Label::setTextColor(Color color) {
    fill = color;
    invalidate();
}

void Label::setAlign(Align align) {
    textStyle.align = align;
    arrange();
}

void Label::setOutline(Color color, float width) {
    outlineColor = color;
    textStyle.outline = width;
    invalidate();
}

void Label::setShadow(const Shadow& newShadow) {
    shadow = newShadow;
    invalidate();
}

void Label::setLineSpacing(float spacing) {
    textStyle.lineSpacing = spacing;
    arrange();
}

void Label::setWrapWidth(float width) {
    textStyle.wrapWidth = width;
    arrange();
}

void Label::setBox(Size size, float vertical) {
    box = size;
    boxAlign = vertical;
    arrange();
}

void Label::setFits(bool fit) {
    fits = fit;
    arrange();
}
