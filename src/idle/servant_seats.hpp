#pragma once

#include <array>

#include "shell/base_ui.hpp"

// The five seats at the furnace, and the servants who tend its fire. A tapped one can be looked at, or burnt.
// Now and then one makes a face: who is soothed puts more into the fire.
class ServantSeats : public BaseUI {
public:
    struct Heard {
        std::function<void()> fed;   // the fire has got more
        std::function<void()> free;  // an empty seat was tapped
    };
    ServantSeats(Session& session, Heard heard);

    // Draws those who are there now; who is new comes in with a bounce.
    void update();
    // Some of them make another face.
    void rollFaces();

private:
    void drawServant(int index);
    void tapSeat(int index);
    void foldButtons();
    void look();
    void burn();
    void soothe(int index);

    const Heard heard;
    const std::vector<Node*> seats = widgets("iv_glow_", 5);
    Node& leaping = widget("leaping");  // into the fire
    Node& btnSee = widget("btn_see");
    Node& btnBurn = widget("btn_burn");
    std::array<std::string, 5> seated;  // whose figure is drawn
    int tapped = 0;
};
