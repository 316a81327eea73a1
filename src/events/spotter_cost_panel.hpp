#pragma once

#include "shell/base_dialog.hpp"

// Another try at the present round of the game of differences, for ingots.
class SpotterCostPanel : public BaseDialog {
public:
    explicit SpotterCostPanel(Session& session);

private:
    void onBuyClicked();

    bool isPaid = false;
};
