#pragma once

#include "shell/base_dialog.hpp"

// One of the player's own pictures: to be the one that others see, or to be deleted.
class DialogAvatar : public BaseDialog {
public:
    // `place` counts from 1, where the shown picture is.
    DialogAvatar(Session& session, int place);

private:
    void showToOthers();
    void deletePicture();

    const int place;
    const int picture;  // its number; 0: the place is empty
};
