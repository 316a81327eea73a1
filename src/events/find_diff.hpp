#pragma once

#include "core/random.hpp"
#include "engine/ui/lines.hpp"
#include "shell/base_ui.hpp"

// Two pictures that differ in five places. A tap on one of these, in either picture, finds it; any other tap
// on them is a mistake.
class FindDiff : public BaseUI {
public:
    // `map` is the layout of the pictures. Each holds all patches that may make a difference.
    FindDiff(Session& session, const std::string& map);

    void clearMarks() { marks.clear(); }

    bool touchEnabled = true;

private:
    std::vector<int> initRandomShowPos();
    void hide(int patch, bool differs);
    void onBgClicked(Node& picture);
    void onImgClicked(int patch);
    void mark(Node& patch);

    const std::string map;
    Random random;
    const std::vector<Node*> pictures = widgets("big_img_", 2);
    std::vector<std::vector<Node*>> patches;  // of each number the two
    Lines& marks = add(make<Lines>(), 1000);
};
