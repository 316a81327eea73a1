#pragma once

#include "shell/base_dialog.hpp"

// Tells what the player is short of, and leads to where there is more of it.
class LackPanel : public BaseDialog {
public:
    // `kind` is a GameConst::Lack. `helped` runs when a way was taken that can bring what is missing, so that
    // the screen below looks again.
    LackPanel(Session& session, int kind, std::function<void()> helped);

private:
    // For energy there are cures at hand.
    void showEnergy();
    void takePill();
    void fillUp();
    void buyExe();
    void helpAndClose();

    std::function<void()> helped;
};
