#pragma once

#include "climb/tower_stage.hpp"
#include "shell/base_ui.hpp"

// A stage on the map of a tower: its monster with what can be done about it, or the clouds that hide it. Its
// place is where the monster stands. Stages that leave the screen are used again for others.
class MapStage : public BaseUI {
public:
    struct Actions {
        std::function<void(int stage)> fight, sweep;
    };
    MapStage(Session& session, int tower, const Actions& actions);

    void show(int stage);
    // The stage has just become the next one: the charm tears, the clouds part and the monster lands.
    void unveil(float wait);

private:
    void onStill(Node& area, std::function<void()> tapped);
    void rest();
    void shine();

    const int tower;
    const float scale;
    int number = 0;
    bool isPulled = false;  // the finger moves the map
    Image& hill = widget<Image>("hill");
    Node& light = widget("light");
    Node& plate = widget("plate");
    Label& label = widget<Label>("label");
    Node& tapArea = widget("tapArea");
    Node& sweepBtn = widget("sweepBtn");
    Node& goBtn = widget("goBtn");
    Node& needBtn = widget("needBtn");
    Node& flag = widget("flag");
};
