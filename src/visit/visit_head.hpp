#pragma once

#include "shell/base_ui.hpp"

// Whose home it is, and what he has to say to visitors.
class VisitHead : public BaseUI {
public:
    VisitHead(Session& session, std::shared_ptr<OtherPlayer> player);

    // He says his signature; after some seconds it is gone.
    void showDialog();

private:
    void setHeadView();

    const std::shared_ptr<OtherPlayer> player;
    Node& dialogImg = widget("dialogImg");
    const Vec2 dialogPlace = dialogImg.position();
};
