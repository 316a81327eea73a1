/*
 * Draws a picture cut to a percentage, and a slider that turns a touch into a whole number.
 * Setters store the new state and invalidate; build() later makes the quads from it. A drag goes
 * through touched() to setValue() and then to the change handler.
 */
#include "engine/ui/bar.hpp"

#include <cmath>

#include "engine/engine.hpp"

Bar::Bar(const std::string& path) {
    setAnchor({0.5f, 0.5f});
    setPicture(path);
}

void Bar::setPicture(const std::string& path) {
    picture = engine().pictures.get(path);
    // Calls the base version, since Bar::setSize() would set `ownSize` and later pictures could no
    // longer size the bar.
    if (!ownSize && picture) Node::setSize(picture->size);
    invalidate();
}

void Bar::setSize(Size size) {
    ownSize = true;
    Node::setSize(size);
}

void Bar::setPercent(double percent) {
    // NaN needs its own test because std::clamp would let it through.
    share = std::isnan(percent) ? 0 : std::clamp(percent, 0.0, 100.0);
    invalidate();
}

void Bar::setFrom(From side) {
    from = side;
    invalidate();
}

// Cuts off what lies beyond the share, so that rounded ends keep their shape until they are reached.
void Bar::build(Mesh& mesh) {
    if (!picture || share <= 0) return;
    Mesh whole;
    drawPicture(whole, *picture, bounds(), picture->insets);
    const float part = float(share) / 100;
    Rect seen = bounds();
    if (from == From::left || from == From::right) {
        seen.width *= part;
        if (from == From::right) seen.x = size().width - seen.width;
    } else {
        seen.height *= part;
        if (from == From::top) seen.y = size().height - seen.height;
    }
    for (const Quad& quad : whole.quads) {
        const Vertex &low = quad.corners[0], &high = quad.corners[3];
        const Rect old{low.x, low.y, high.x - low.x, high.y - low.y};
        const Rect cut = old.intersection(seen);
        if (cut.width <= 0 || cut.height <= 0) continue;
        // Texture coordinates shrink in step with the cut: a quad from x 0 to 40 with u 0 to 0.5,
        // cut at 10, ends at u 0.125.
        const auto u = [&](float x) { return low.u + (high.u - low.u) * (x - old.x) / old.width; };
        const auto v = [&](float y) { return low.v + (high.v - low.v) * (y - old.y) / old.height; };
        mesh.add(whole.runs.front().texture, cut, u(cut.x), v(cut.top()), u(cut.right()), v(cut.y));
    }
}

Action actions::percentTo(float seconds, double percent) {
    struct Run {
        double to, from;
        // Reads the share when the action starts, not when it is made. From 20 to 80, t = 0.5 sets
        // 50. The cast is unchecked, so the node must be a Bar.
        void start(Node& node) { from = static_cast<Bar&>(node).percent(); }
        void apply(Node& node, float t) {
            static_cast<Bar&>(node).setPercent(from + (to - from) * double(t));
        }
    };
    return interval(seconds, Run{percent, 0});
}

Slider::Slider(const std::string& groovePicture, const std::string& fillPicture,
               const std::string& knobPicture) {
    setAnchor({0.5f, 0.5f});
    setTakesTouches(true);
    setPictures(groovePicture, fillPicture, knobPicture);
}

void Slider::setPictures(const std::string& groovePicture, const std::string& fillPicture,
                         const std::string& knobPicture) {
    Pictures& pictures = engine().pictures;
    groove = pictures.get(groovePicture);
    fill = pictures.get(fillPicture);
    knob = pictures.get(knobPicture);
    // Only a slider without width takes its size from the pictures; the height fits the taller of
    // groove and knob.
    if (groove && size().width == 0)
        setSize({groove->size.width, std::max(groove->size.height, knob ? knob->size.height : 0)});
    invalidate();
}

void Slider::setValue(int value) {
    position = std::clamp(value, 0, most);
    invalidate();
}

void Slider::touched(Touch phase) {
    if (phase == Touch::cancelled || way() <= 0) return;
    // With width 200 and a knob 40 wide, the way is 160; a touch at x = 60 gives (60 - 20) / 160 =
    // 0.25, so 25,000,000.
    const double share = double(toNode(touchPoint()).x - knobReach()) / double(way());
    const int value = int(std::lround(std::clamp(share, 0.0, 1.0) * most));
    if (value == position) return;
    setValue(value);
    // Calls a copy, so the handler may replace itself through onChange() while it runs.
    if (const auto handler = changeHandler) handler(position);
}

void Slider::build(Mesh& mesh) {
    // The knob's middle, where the fill ends too. The cast to double keeps the integer division
    // from giving 0 for each value below `most`.
    const float reached = knobReach() + way() * float(double(position) / most);
    const auto draw = [&](const PictureRef& picture, float x, float width) {
        if (!picture || width <= 0) return;
        const float height = picture->size.height;
        drawPicture(mesh, *picture, {x, (size().height - height) / 2, width, height}, picture->insets);
    };
    draw(groove, 0, size().width);
    draw(fill, 0, reached);
    if (knob) draw(knob, reached - knobReach(), knob->size.width);
}
