#include "engine/ui/text_field.hpp"

#include <cmath>
#include <utility>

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
    // A tap on OK must not cost the last word.
    if (!composed.empty()) typed(std::exchange(composed, ""));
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
    if (!composed.empty()) return;  // the input method's own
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
        if (multiline) return typed("\n");
        if (endsOnReturn) closeKeyboard();
        tell(Event::entered);
    }
}

void TextField::animate(double seconds) {
    const bool shown = std::fmod(blink, 1) < 0.5;
    blink += seconds;
    if (shown != (std::fmod(blink, 1) < 0.5)) invalidate();
}

Vec2 TextField::penAfter(const TextLayout& text) const {
    Font& font = engine().fonts.get(style.font);
    if (text.letters.empty()) return {0, font.ascent(style.size)};
    const TextLayout::Letter& last = text.letters.back();
    return {last.pen.x + font.advance(last.character, style.size), last.pen.y};
}

TextField::Shown TextField::arrange() const {
    std::string before = UTF8::sub(content, 1, cursor), middle = composed,
                after = UTF8::sub(content, cursor + 1);
    if (hidden)
        for (std::string* text : {&before, &middle, &after}) {
            std::string dots;
            for (int i = UTF8::len(*text); i > 0; --i) dots += "•";
            *text = dots;
        }
    Shown shown{style, {}, 0, 0, {padding, size().height - padding / 2}, {}};
    if (multiline) shown.style.wrapWidth = size().width - 2 * padding;
    Fonts& fonts = engine().fonts;
    const TextLayout start = layoutText(fonts, before, shown.style),
                     reached = layoutText(fonts, before + middle, shown.style);
    shown.layout = layoutText(fonts, before + middle + after, shown.style);
    shown.composed = start.letters.size();
    shown.end = reached.letters.size();
    if (!multiline) {
        shown.corner.y = (size().height + shown.layout.size.height) / 2;
        // The cursor stays in view.
        shown.corner.x -= std::max(0.f, reached.size.width - (size().width - 2 * padding));
    }
    const Vec2 pen = penAfter(reached);
    shown.cursor = {shown.corner.x + pen.x, shown.corner.y - pen.y - style.size * 0.15f, 2, style.size};
    return shown;
}

Rect TextField::place() const {
    const Shown shown = arrange();
    Rect start = shown.cursor;  // it doesn't wander while a word is put together
    if (shown.composed < shown.end) start.x = shown.corner.x + shown.layout.letters[shown.composed].pen.x;
    return worldTransform().bounds(start);
}

void TextField::build(Mesh& mesh) {
    if (background) drawPicture(mesh, *background, bounds(), background->insets);
    const bool editing = isEditing();
    const Shown shown = arrange();
    if (content.empty() && composed.empty() && !editing)
        drawText(mesh, layoutText(engine().fonts, placeholder, shown.style), shown.style, placeholderColor,
                 black, {padding, shown.corner.y});
    drawText(mesh, shown.layout, shown.style, fill, black, shown.corner);
    const RegionRef dot = engine().pictures.atlas.whiteDot();
    const auto draw = [&](const Rect& stroke) {
        mesh.add(dot->texture, stroke, dot->u0, dot->v0, dot->u1, dot->v1, fill);
    };
    Font& font = engine().fonts.get(style.font);
    for (size_t i = shown.composed; i < shown.end; ++i) {
        const auto& [character, pen, line] = shown.layout.letters[i];
        draw({shown.corner.x + pen.x, shown.corner.y - pen.y - style.size * 0.2f,
              font.advance(character, style.size), 2});
    }
    if (editing && std::fmod(blink, 1) < 0.5) draw(shown.cursor);
}
