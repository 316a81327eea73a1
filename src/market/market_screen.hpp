#pragma once

#include "shell/base_layer.hpp"
#include "shell/power_bar.hpp"

// A full screen of the market: its ground stands while the rest slides in. What the player can spend is
// written above.
class MarketScreen : public BaseLayer {
protected:
    MarketScreen(Session& session, const std::string& layout) : BaseLayer(session, layout) {
        add(make<Image>("ui/ui_res/beij.jpg"), -1).setEdges({.centerX = 0, .centerY = 0});
        setTakesTouches(true);
        root->add(make<PowerBar>(session)).setEdges({.left = 0, .right = 0, .top = 0, .bottom = 0});
        using namespace actions;  // a breeze in the awning
        widget("awning").run(forever(sequence(scaleTo(2, 1, 1.08f), scaleTo(2, 1, 1))));
        onClick("btn_back", [this] { close(); });
    }
};
