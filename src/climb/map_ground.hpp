#pragma once

#include "climb/tower.hpp"
#include "engine/ui/list_view.hpp"

// Pictures one above the other, as many as the tower is high. It follows the stages and takes no touches.
class PictureStrip : public TableView {
public:
    struct Piece {
        std::string picture;
        float height;
        Vec2 at;         // of its lower left corner
        Size size = {};  // else the picture's own
    };
    PictureStrip(int count, const std::function<Piece(int index)>& pieceAt);
};

// The far mountains and the sky above them.
class BgView : public PictureStrip {
public:
    BgView();
    void setViewPosition(float offset) { setOffset(offset / 10); }
};

// The road with its islands.
class RoleBgView : public PictureStrip {
public:
    explicit RoleBgView(int tower);
    void setViewPosition(float offset) { setOffset(offset); }
};
