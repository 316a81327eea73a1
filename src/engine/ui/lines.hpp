#pragma once

#include "engine/scene/node.hpp"

// Straight strokes drawn by the program, to mark something on the screen.
class Lines : public Node {
public:
    // `radius` is half the stroke's width; it reaches that far beyond both ends, so that corners close.
    void addLine(Vec2 from, Vec2 to, float radius, Color color);
    void addFrame(const Rect& rect, float radius, Color color);
    void clear();

protected:
    NodeRef copy() const override { return NodeRef(new Lines(*this)); }
    void build(Mesh& mesh) override;

private:
    struct Line {
        Vec2 from, to;
        float radius;
        Color color;
    };
    std::vector<Line> lines;
};
