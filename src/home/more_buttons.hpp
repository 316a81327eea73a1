#pragma once

#include "home/red_dot.hpp"
#include "shell/custom_button.hpp"
#include "shell/session.hpp"

// The ring of less used buttons, which unfolds from one: settings, skills, ranking and guild, friends in the
// middle. It folds only by a tap on that one.
class MoreButtons : public Node {
public:
    explicit MoreButtons(Session& session);

    // Marks where somebody waits for an answer: seen also while the ring is folded.
    void refresh();

private:
    void toggle();
    CustomButton& addRingButton(const char* name, const char* normal, float endAngle,
                                std::function<void()> action);
    void openGuild();

    Session& session;
    bool isClose = false;  // unfolded: the next tap closes it

    Image& backdrop;
    std::vector<CustomButton*> ring;
    CustomButton& guildButton;
    CustomButton& friendsButton;
    CustomButton& toggleButton;
    RedDot& toggleDot;
    RedDot& friendsDot;
    RedDot& guildDot;
};
