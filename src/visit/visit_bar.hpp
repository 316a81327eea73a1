#pragma once

#include "shell/base_ui.hpp"

// The bar at the foot of a visited home: what the visitor does to its owner, and the way back.
class VisitBar : public BaseUI {
public:
    struct Callbacks {
        std::function<void()> back;
        std::function<void()> charmDropped;  // a thank-you for praise
    };
    VisitBar(Session& session, std::shared_ptr<OtherPlayer> player, Callbacks callbacks);

private:
    void refresh();
    void like();
    void seal();

    const std::shared_ptr<OtherPlayer> player;
    const Callbacks callbacks;
};
