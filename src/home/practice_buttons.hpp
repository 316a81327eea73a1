#pragma once

#include "shell/base_ui.hpp"

// How a player begins to practise: one button, out of which come two, for practice alone and with a partner.
class PracticeButtons : public BaseUI {
public:
    explicit PracticeButtons(Session& session);

    // Back to the one button, while the player is idle.
    void reset();
    // At once; for a player in practice.
    void hideAllButton();

    // What shines round the lotus, for the home to put behind the figure.
    const NodeRef light = make<Node>();

private:
    void offerChoice();
    void choosePartner();
    void practiseAlone();

    Button& start = widget<Button>("btn_start");
    Button& paired = widget<Button>("btn_pair");
    Button& solo = widget<Button>("btn_alone");
};
