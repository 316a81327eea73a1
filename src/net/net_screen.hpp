#pragma once

#include <functional>
#include <string>

#include "data/player_data.hpp"

// A question of one answer.
struct NetAlert {
    std::string text;  // a key of the text table
    std::function<void()> confirmed =
        {};                // runs when the player presses the button; the alert closes by itself
    bool relogin = false;  // the button says that it leads back to the sign-in
    int width = 0;         // 0: the alert's own size
    int height = 0;
};

// What the road to the server wants shown and done: the shell implements it, as `src/net` knows no window.
// Tips and the call for a new character are events of the model.
class NetScreen {
public:
    virtual ~NetScreen() = default;

    // The busy overlay takes all touches at once and becomes visible after the delay. One close ends it,
    // however often it was shown.
    virtual void showBusy(double delay) = 0;
    virtual void closeBusy() = 0;
    // A request got lost, or was refused for a reason that doesn't end the session.
    virtual void requestFailed(bool /*refused*/) {}

    virtual void showAlert(NetAlert alert) = 0;
    virtual void showNotice(const std::string& text) = 0;  // on the scrolling banner
    virtual void showPlayerCard(const OtherPlayer& player) = 0;
    virtual void showEnergyLack() = 0;

    virtual void exitBattle() = 0;  // leaves the running fight, if there is one
    virtual void logout() = 0;

    virtual std::string location() const = 0;  // longitude "_" latitude "|" kind
};
