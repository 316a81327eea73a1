#pragma once

#include "engine/input/scroller.hpp"
#include "engine/scene/node.hpp"

enum class Axis { vertical, horizontal };

// Shows a part of something larger, which a finger moves. It stretches past its ends and springs back;
// content that fits doesn't move.
//
// One offset serves all vertical lists: 0 shows the foot of the content, view height minus content height its
// top, which is positive for short content. Sideways 0 is the left end. Setting an offset works at once and
// is not held within the ends. When the content changes its size, its start stays where it is.
class ScrollView : public Node, public Scroller {
public:
    explicit ScrollView(Size size = {}, Axis axis = Axis::vertical);

    // What is scrolled; add widgets here.
    Node& content() const { return *children().front(); }
    virtual void setContentSize(Size size);
    void setSize(Size size) override;

    Axis axis() const { return along; }
    void setAxis(Axis axis);
    float offset() const;
    void setOffset(float offset);
    float startOffset() const;
    float endOffset() const;
    // Glides there; over in the next frame when it takes no time.
    void scrollTo(float offset, float seconds, Ease ease = Ease::sineOut);
    void scrollToStart(float seconds = 0) { scrollTo(startOffset(), seconds); }
    void scrollToEnd(float seconds = 0) { scrollTo(endOffset(), seconds); }
    // From the start (0) to the end (100).
    void scrollToPercent(float percent, float seconds = 0);
    bool isMoving() const { return motion != Motion::rest || dragging; }

    // Told at every change of the offset.
    void onScroll(std::function<void()> handler) { scrollHandler = std::move(handler); }

    Scroller* scroller() override { return this; }
    void fingerDown(Vec2 point) override { finger = point; }
    bool wantsDrag(Vec2 moved) const override;
    void dragBegan() override;
    void dragMoved(Vec2 moved) override;
    void dragEnded() override;
    void wheelTurned(float steps) override;

protected:
    ScrollView(const ScrollView& other)
        : Node(other),
          along(other.along),
          startsAtFoot(other.startsAtFoot),
          scrollHandler(other.scrollHandler) {}
    NodeRef copy() const override { return NodeRef(new ScrollView(*this)); }
    explicit ScrollView(NodeRef content, Size size, Axis axis);

    void animate(double seconds) override;
    // Where a drag that ends at this speed (pixels a second) shall come to rest; the nearest end by itself.
    virtual std::optional<float> restingPlace(float speed) const;
    virtual void scrolled();
    virtual void rested() {}
    // The content may start at its foot.
    void setStartsAtFoot(bool foot) { startsAtFoot = foot; }
    // Whether the start is where the offset is 0.
    bool startsAtZero() const { return along == Axis::horizontal || startsAtFoot; }
    float viewLength() const { return along == Axis::vertical ? size().height : size().width; }
    float contentLength() const;

private:
    enum class Motion { rest, coast, glide };

    float lowest() const;
    float highest() const;
    void stopMoving();
    template <class Change>
    void keepPlace(Change change);

    Axis along;
    bool startsAtFoot = false;
    std::function<void()> scrollHandler;
    Motion motion = Motion::rest;
    bool dragging = false;
    Vec2 finger{-1, -1};
    float dragStart = 0, dragLast = 0, speed = 0;
    float glideFrom = 0, glideTo = 0, glideLength = 0, glidePassed = 0;
    Ease glideEase = Ease::sineOut;
};
