#pragma once

#include "shell/base_dialog.hpp"

// What the player hears and sees, the number of the players' group, and the way out of the account. Switches
// work at once and belong to the device.
class DialogSetting : public BaseDialog {
public:
    explicit DialogSetting(Session& session);

private:
    struct Setting;
    static const Setting settings[];

    void showSwitch(const Setting& setting);
    void onEnter() override;
    void onExit() override;
    void logout();
};
