#include "engine/ui/scroll_view.hpp"

#include <cmath>

#include "core/loop.hpp"

// How a list feels: shares of the speed it keeps each frame, and the time it takes to spring back.
constexpr float friction = 0.95f;
constexpr float slowest = 20;  // pixels a second
constexpr float springSeconds = 0.3f;

ScrollView::ScrollView(Size size, Axis axis) : ScrollView(make<Node>(), size, axis) {}

ScrollView::ScrollView(NodeRef content, Size size, Axis axis) : along(axis) {
    setClips(true);
    setTakesTouches(true);
    add(std::move(content));
    Node::setSize(size);
    setAxis(axis);
}

void ScrollView::setAxis(Axis axis) {
    along = axis;
    content().setPosition(along == Axis::vertical ? Vec2{0, startOffset()} : Vec2{});
}

float ScrollView::contentLength() const {
    return along == Axis::vertical ? content().size().height : content().size().width;
}

float ScrollView::offset() const {
    const Vec2 at = content().position();
    return along == Axis::vertical ? at.y : at.x;
}

float ScrollView::startOffset() const { return startsAtZero() ? 0 : viewLength() - contentLength(); }
float ScrollView::endOffset() const {
    const float other = viewLength() - contentLength();
    return startsAtZero() ? std::min(0.f, other) : std::max(0.f, other);
}
float ScrollView::lowest() const { return std::min(startOffset(), endOffset()); }
float ScrollView::highest() const { return std::max(startOffset(), endOffset()); }

void ScrollView::setOffset(float offset) {
    if (offset == this->offset()) return;
    const Vec2 at = content().position();
    content().setPosition(along == Axis::vertical ? Vec2{at.x, offset} : Vec2{offset, at.y});
    scrolled();
}

void ScrollView::scrolled() {
    if (const auto handler = scrollHandler) handler();
}

// The start of the content stays where it is, unless the end would come into the middle of the view. So does
// what the finger or a glide has in hand.
template <class Change>
void ScrollView::keepPlace(Change change) {
    const float start = startOffset();
    const bool within = offset() >= lowest() && offset() <= highest();
    const bool staysWithin = glideTo >= lowest() && glideTo <= highest();
    change();
    const float shift = startOffset() - start, same = offset() + shift;
    dragStart += shift;
    dragLast += shift;
    glideFrom += shift;
    glideTo += shift;
    if (staysWithin) glideTo = std::clamp(glideTo, lowest(), highest());
    setOffset(within ? std::clamp(same, lowest(), highest()) : same);
}

void ScrollView::setContentSize(Size size) {
    keepPlace([&] { content().setSize(size); });
}

void ScrollView::setSize(Size size) {
    keepPlace([&] { Node::setSize(size); });
}

void ScrollView::stopMoving() {
    motion = Motion::rest;
    setAnimates(dragging);
}

void ScrollView::scrollTo(float to, float seconds, Ease ease) {
    if (seconds <= 0) {
        stopMoving();
        dragStart += to - offset();  // a finger goes on from there
        setOffset(to);
        return rested();
    }
    glideFrom = offset();
    glideTo = to;
    glideLength = seconds;
    glidePassed = 0;
    glideEase = ease;
    motion = Motion::glide;
    setAnimates(true);
}

void ScrollView::scrollToPercent(float percent, float seconds) {
    scrollTo(startOffset() + (endOffset() - startOffset()) * percent / 100, seconds);
}

bool ScrollView::wantsDrag(Vec2 moved) const {
    const float way = std::abs(along == Axis::vertical ? moved.y : moved.x);
    const float aside = std::abs(along == Axis::vertical ? moved.x : moved.y);
    constexpr float dragStartWay = 10;  // farther than a tap's own wavering
    return way >= dragStartWay && way >= aside && contentLength() > viewLength();
}

void ScrollView::dragBegan() {
    stopMoving();
    dragging = true;
    dragStart = dragLast = offset();
    speed = 0;
    setAnimates(true);
}

void ScrollView::dragMoved(Vec2 moved) {
    float to = dragStart + (along == Axis::vertical ? moved.y : moved.x);
    // Past an end it follows half as far.
    if (to < lowest()) to = lowest() + (to - lowest()) / 2;
    if (to > highest()) to = highest() + (to - highest()) / 2;
    setOffset(to);
}

std::optional<float> ScrollView::restingPlace(float) const {
    if (offset() < lowest()) return lowest();
    if (offset() > highest()) return highest();
    return std::nullopt;
}

void ScrollView::dragEnded() {
    dragging = false;
    if (const auto place = restingPlace(speed)) return scrollTo(*place, springSeconds);
    if (std::abs(speed) < slowest) {
        stopMoving();
        return rested();
    }
    motion = Motion::coast;
    setAnimates(true);
}

void ScrollView::wheelTurned(float steps) {
    if (contentLength() <= viewLength()) return;
    constexpr float stepWay = 90, stepSeconds = 0.15f;
    const float from = motion == Motion::glide ? glideTo : offset();
    const float way = along == Axis::vertical ? -steps * stepWay : steps * stepWay;
    scrollTo(std::clamp(from + way, lowest(), highest()), stepSeconds);
}

void ScrollView::animate(double frameSeconds) {
    const auto seconds = float(frameSeconds);
    if (dragging) {
        // Half of the old speed remains, which evens out the finger's jerks.
        speed = speed / 2 + (offset() - dragLast) / seconds / 2;
        dragLast = offset();
    } else if (motion == Motion::coast) {
        setOffset(offset() + speed * seconds);
        speed *= friction;
        if (const auto place = restingPlace(speed)) return scrollTo(*place, springSeconds);
        if (std::abs(speed) >= slowest) return;
        stopMoving();
        rested();
    } else if (motion == Motion::glide) {
        glidePassed += seconds;
        const bool over = glidePassed + float(Loop::tolerance) >= glideLength;
        const float share = over ? 1 : eased(glideEase, glidePassed / glideLength);
        if (over) stopMoving();
        setOffset(glideFrom + (glideTo - glideFrom) * share);
        if (over && motion == Motion::rest) rested();
    }
}
