#include "engine/ui/text_field.hpp"

#include <cmath>

#include "core/utf8.hpp"
#include "engine/engine.hpp"
#include "engine/ui/image.hpp"

constexpr float padding = 14;

TextField::TextField(const std::string& picture, Size size) {
    setAnchor({0.5f, 0.5f});
    setTakesTouches(true);
    setClips(true);
    setBackground(picture);
    if (size.width > 0) setSize(size);
}

TextField::~TextField() {
    eventHandler = nullptr;  // nobody is told of what no longer exists
    if (isEditing()) engine().input.edit(nullptr);
}

void TextField::setBackground(const std::string& picture) {
    background = engine().pictures.get(picture);
    if (background && size().width == 0) setSize(background->size);
    invalidate();
}

void TextField::setText(const std::string& text) {
    content = maxLength > 0 ? UTF8::sub(text, 1, maxLength) : text;
    cursor = UTF8::len(content);
    invalidate();
}

void TextField::setPlaceholder(const std::string& text, Color color) {
    placeholder = text;
    placeholderColor = color;
    invalidate();
}

void TextField::setFont(const std::string& font, float size) {
    style.font = font;
    style.size = size;
    invalidate();
}

void TextField::setTextColor(Color color) {
    fill = color;
    invalidate();
}

void TextField::setPassword(bool hide) {
    hidden = hide;
    invalidate();
}

void TextField::setMultiline(bool lines) {
    multiline = lines;
    endsOnReturn = !lines;
    invalidate();
}

bool TextField::isEditing() const { return engine().input.editing() == this; }

void TextField::openKeyboard() {
    if (isEditing()) return;
    engine().input.edit(this);
    cursor = UTF8::len(content);
    blink = 0;
    setAnimates(true);
    invalidate();
    tell(Event::began);
}

void TextField::closeKeyboard() {
    if (isEditing()) engine().input.edit(nullptr);
}

void TextField::editingEnds() {
    composed.clear();
    setAnimates(false);
    invalidate();
    tell(Event::ended);
}

bool TextField::endsAt(Vec2 point) const { return endsOutside && !bounds().contains(toNode(point)); }

void TextField::tell(Event event) {
    if (const auto handler = eventHandler) handler(event);
}

void TextField::touched(Touch phase) {
    if (phase == Touch::ended) openKeyboard();
}

void TextField::change(const std::string& text, int newCursor) {
    content = text;
    cursor = newCursor;
    blink = 0;
    invalidate();
    tell(Event::changed);
}

void TextField::typed(const std::string& text) {
    composed.clear();
    std::string added;
    int room = maxLength > 0 ? maxLength - UTF8::len(content) : INT32_MAX;
    for (std::string_view rest = text; !rest.empty() && room > 0;) {
        const char32_t character = UTF8::next(rest);
        if (character < ' ' && !(character == '\n' && multiline)) continue;
        if (numbersOnly && (character < '0' || character > '9')) continue;
        UTF8::append(added, character);
        --room;
    }
    if (added.empty()) return invalidate();
    change(UTF8::sub(content, 1, cursor) + added + UTF8::sub(content, cursor + 1), cursor + UTF8::len(added));
}

void TextField::composing(const std::string& text) {
    composed = text;
    invalidate();
}

void TextField::pressed(Key key) {
    const int length = UTF8::len(content);
    const auto moveTo = [&](int place) {
        cursor = std::clamp(place, 0, length);
        blink = 0;
        invalidate();
    };
    switch (key) {
    case Key::left: return moveTo(cursor - 1);
    case Key::right: return moveTo(cursor + 1);
    case Key::home: return moveTo(0);
    case Key::end: return moveTo(length);
    case Key::backspace:
        if (cursor > 0)
            change(UTF8::sub(content, 1, cursor - 1) + UTF8::sub(content, cursor + 1), cursor - 1);
        return;
    case Key::remove:
        if (cursor < length) change(UTF8::sub(content, 1, cursor) + UTF8::sub(content, cursor + 2), cursor);
        return;
    case Key::enter:
        if (multiline)
            typed("\n");
        else if (endsOnReturn)
            closeKeyboard();
    }
}

void TextField::animate(double seconds) {
    const bool shown = std::fmod(blink, 1) < 0.5;
    blink += seconds;
    if (shown != (std::fmod(blink, 1) < 0.5)) invalidate();
}

void TextField::build(Mesh& mesh) {
    if (background) drawPicture(mesh, *background, bounds(), background->insets);
    const bool editing = isEditing();
    std::string before = UTF8::sub(content, 1, cursor) + composed, after = UTF8::sub(content, cursor + 1);
    if (hidden) {
        const auto veil = [](std::string& text) {
            std::string dots;
            for (int i = UTF8::len(text); i > 0; --i) dots += "•";
            text = dots;
        };
        veil(before);
        veil(after);
    }
    TextStyle shown = style;
    if (multiline) shown.wrapWidth = size().width - 2 * padding;
    Fonts& fonts = engine().fonts;
    const TextLayout start = layoutText(fonts, before, shown), all = layoutText(fonts, before + after, shown);
    Vec2 corner{padding, size().height - padding / 2};
    if (!multiline) {
        corner.y = (size().height + all.size.height) / 2;
        corner.x -=
            std::max(0.f, start.size.width - (size().width - 2 * padding));  // the cursor stays in view
    }
    if (content.empty() && composed.empty() && !editing)
        drawText(mesh, layoutText(fonts, placeholder, shown), shown, placeholderColor, black,
                 {padding, corner.y});
    drawText(mesh, all, shown, fill, black, corner);
    if (!editing || std::fmod(blink, 1) >= 0.5) return;
    Vec2 pen{0, fonts.get(style.font).ascent(style.size)};
    if (!start.letters.empty()) {
        const TextLayout::Letter& last = start.letters.back();
        pen = {last.pen.x + fonts.get(style.font).advance(last.character, style.size), last.pen.y};
    }
    const RegionRef dot = engine().pictures.atlas.whiteDot();
    mesh.add(dot->texture, {corner.x + pen.x, corner.y - pen.y - style.size * 0.15f, 2, style.size}, dot->u0,
             dot->v0, dot->u1, dot->v1, fill);
}
