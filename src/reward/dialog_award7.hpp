#pragma once

#include "reward/login_days.hpp"
#include "shell/base_dialog.hpp"

// Greets the player with the award of the day.
class DialogAward7 : public BaseDialog {
public:
    explicit DialogAward7(Session& session);

private:
    void greet();

    LoginDays days{session, widget<ListView>("lv_award"), [this] { close(); }};
};
