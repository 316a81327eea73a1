#pragma once

#include "engine/ui/button.hpp"
#include "shell/chest.hpp"
#include "shell/session.hpp"

// The treasure box in the player's home, which only visitors can open: a tap lets the player invite them, or
// destroy it. What a visitor has left lies there, too, for an hour.
class TreasureBox : public Node {
public:
    explicit TreasureBox(Session& session);

    // Follows the player's record.
    void switchBoxStatus();
    void foldButtons();

    // The buttons, for the home to put before everything on the ground.
    const NodeRef front = make<Node>();

private:
    void unfoldButtons();
    Button& addButton(const char* name, const char* normal, float x, std::function<void()> action);
    void destroy();
    void invite();
    void updateGift();
    void takeGift();

    Session& session;
    Chest& chest;
    Button& inviteButton;
    Button& destroyButton;
};
