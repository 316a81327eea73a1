#pragma once

#include "data/player_data.hpp"
#include "shell/base_dialog.hpp"

// Somebody whom the player has sealed: how long still, and what it has earned. He can be let go before.
class SealPlayerInfoUI : public BaseDialog {
public:
    SealPlayerInfoUI(Session& session, const Captive& captive, std::function<void()> release);

private:
    void update();

    Captive captive;
};
