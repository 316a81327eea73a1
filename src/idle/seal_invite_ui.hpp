#pragma once

#include "dialog/friend_grid.hpp"
#include "shell/base_layer.hpp"

// The player is sealed and asks friends to beat the one who holds him.
class SealInviteUI : public BaseLayer {
public:
    explicit SealInviteUI(Session& session);

protected:
    void onOpened() override;
    void onNews() override;

private:
    bool isHeld() const;
    void showSealer();
    void leaveFree();
    void showChoice();
    void invite();

    FriendGrid friends{session, widget<ListView>("listView"), FriendGrid::Choice::many,
                       [this] { showChoice(); }};
};
