#include "engine/ui/lines.hpp"

#include "engine/engine.hpp"

void Lines::addLine(Vec2 from, Vec2 to, float radius, Color color) {
    lines.push_back({from, to, radius, color});
    invalidate();
}

void Lines::addFrame(const Rect& rect, float radius, Color color) {
    const Vec2 corners[] = {
        {rect.x, rect.y}, {rect.right(), rect.y}, {rect.right(), rect.top()}, {rect.x, rect.top()}};
    for (size_t i = 0; i < 4; ++i) addLine(corners[i], corners[(i + 1) % 4], radius, color);
}

void Lines::clear() {
    lines.clear();
    invalidate();
}

void Lines::build(Mesh& mesh) {
    const RegionRef dot = engine().pictures.atlas.whiteDot();
    for (const auto& [from, to, radius, color] : lines) {
        const Vec2 way = to - from;
        const float length = way.length();
        const Vec2 ahead = length > 0 ? way * (radius / length) : Vec2{radius, 0}, aside{-ahead.y, ahead.x};
        const auto corner = [&, tint = color](Vec2 at) {
            return Vertex{at.x, at.y, dot->u0, dot->v0, tint.r, tint.g, tint.b, 255};
        };
        mesh.add(dot->texture, Quad{{corner(from - ahead - aside), corner(to + ahead - aside),
                                     corner(from - ahead + aside), corner(to + ahead + aside)}});
    }
}
