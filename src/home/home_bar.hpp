#pragma once

#include "shell/base_ui.hpp"

// The bar at the foot of the home, which stays usable while a panel is open: then its big button leads back.
class HomeBar : public BaseUI {
public:
    // How much of the screen belongs to it.
    static constexpr float height = 142;

    explicit HomeBar(Session& session);

    void showBack(bool panelIsOpen);

private:
    Node& fightBtn = widget("home_fight");
    Node& backBtn = widget("home_back");
};
