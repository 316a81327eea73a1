#pragma once

#include "shell/base_layer.hpp"

// A main panel whose two pages, "left" and "right", slide in from their sides, while what lies behind them
// stands still. So one leads to another within the same room.
class PagePanel : public BaseLayer {
protected:
    using BaseLayer::BaseLayer;

    void comeIn() override;
    void runOutAnim(const std::function<void()>& ended) override;
    // The pages leave, and what lies behind them stays; then comes what they led to.
    void slideOut(const std::function<void()>& then);
    template <class... Args, class... Given>
    void leaveFor(const PanelDoor<Args...>& door, Given... given) {
        if (!session.panels.exists(door)) return session.panels.tellClosedDoor();
        slideOut([this, door, given...] { session.panels.showMainPanel(door, given...); });
    }

private:
    void slide(float from, float to, const std::function<void()>& then);

    bool turnsPages = false;
    Node& left = widget("left");
    Node& right = widget("right");
};
