#include "shell/grid.hpp"

static Image& addCentered(Node& slot, const std::string& picture, int z) {
    Image& image = slot.add(make<Image>(picture), z);
    image.setPosition(slot.size().width / 2, slot.size().height / 2);
    return image;
}

Grid::Grid(Node& bgImg, int index)
    : bgImg(bgImg),
      index(index),
      propImg(addCentered(bgImg, "", 10)),
      selectedImg(addCentered(bgImg, "ui/ui_res/juesezhuangbeikuanggaoguang_img.png", 20)) {
    selectedImg.setVisible(false);
}

void Grid::setSelectHandler(std::function<void(int)> handler) {
    bgImg.onClick([index = index, handler = std::move(handler)] {
        if (handler) handler(index);
    });
}
