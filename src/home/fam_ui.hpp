#pragma once

#include "home/red_dot.hpp"
#include "shell/base_ui.hpp"

// The player's estate: six buildings, each a door to another feature.
class FamUI : public BaseUI {
public:
    explicit FamUI(Session& session);

    // A flat screen shows the whole estate smaller.
    void setSize(Size size) override;

private:
    void updateFamState();
    void enterGuild();

    RedDot& miningDot;
    std::optional<int> miningTargetIndex;  // the slot whose mineral is ready
};
