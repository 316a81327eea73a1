#pragma once

#include <functional>
#include <string>

#include "engine/ui/image.hpp"

// A slot of a layout with an icon, a mark that it is chosen, and a number that a tap tells.
class Grid {
public:
    Grid(Node& bgImg, int index);

    // The empty path hides the icon.
    void setUrl(const std::string& path) { propImg.setPicture(path); }
    void setGray(bool gray) { propImg.setEffect(gray ? grey : Effect{}); }
    void setSelected(bool selected) { selectedImg.setVisible(selected); }
    // Nothing is told without one.
    void setSelectHandler(std::function<void(int index)> handler);

    Node& bgImg;
    const int index;

private:
    Image& propImg;
    Image& selectedImg;
};
