#pragma once

#include "home/red_dot.hpp"
#include "shell/base_ui.hpp"

// The column at the right edge of the home: tasks, awards, estate, social. Marks and bubbles tell where
// something waits.
class SideButtons : public BaseUI {
public:
    explicit SideButtons(Session& session);

    void refresh();

private:
    RedDot& addDot(std::string_view button);
    Node& addTip(const std::string& text, std::string_view button, float up);

    RedDot& awardDot;
    RedDot& miningDot;
    RedDot& socialDot;
    Node& taskTip;
    Node& warTip;
};
