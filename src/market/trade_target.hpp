#pragma once

#include "dialog/friend_grid.hpp"
#include "shell/base_dialog.hpp"

// Lets the player name the friend who alone may buy something.
class TradeTarget : public BaseDialog {
public:
    TradeTarget(Session& session, std::function<void(const Person& buyer)> chosen);

private:
    void confirm();

    const std::function<void(const Person&)> chosen;
    FriendGrid friends{session, widget<ListView>("listView"), FriendGrid::Choice::one};
};
