#include "climb/map_ground.hpp"

#include "engine/engine.hpp"
#include "engine/ui/image.hpp"

PictureStrip::PictureStrip(int count, const std::function<Piece(int)>& pieceAt)
    : TableView(engine().screen.size()) {
    setTakesTouches(false);
    setBottomUp(true);
    setSource({[count] { return count; }, [pieceAt](int index) { return pieceAt(index).height; },
               [pieceAt](int index, NodeRef used) {
                   if (!used) {
                       used = make<Node>();
                       used->add(make<Image>()).setAnchor({0, 0});
                   }
                   const Piece piece = pieceAt(index);
                   used->setSize({engine().screen.size().width, piece.height});
                   auto& image = static_cast<Image&>(*used->children().front());
                   image.setPicture(piece.picture);
                   image.setPosition(piece.at);
                   if (piece.size.width > 0) image.setSize(piece.size);
                   return used;
               }});
    reload();
}

// Each piece reaches a little below its cell, as a gap would show the seam between two.
BgView::BgView()
    : PictureStrip(30, [](int index) -> Piece {
          const int picture = std::min(index, 2) + 1;
          const float height = picture < 3 ? 1133 : 599;
          return {"scene/pingjieBg" + std::to_string(picture) + ".jpg",
                  height,
                  {0, -1},
                  {engine().screen.size().width, height + 1}};
      }) {
    // They are large: read now, not in the middle of a throw.
    for (const char* picture : {"1", "2", "3"})
        engine().pictures.get("scene/pingjieBg" + std::string(picture) + ".jpg");
}

// It goes on above the last stage, where the list may be pulled.
RoleBgView::RoleBgView(int tower)
    : PictureStrip(1000, [tower](int index) -> Piece {
          const std::string name = tower == Tower::boss ? "scene/copyCell" : "scene/cell";
          const float x = tower == Tower::boss ? 50.5f : 73, height = towerOf(tower).cellHeight(index);
          if (index == 0) return {name + "1.png", height, {x, 221}};
          return {name + ".png", height, {x, 0}};
      }) {}
