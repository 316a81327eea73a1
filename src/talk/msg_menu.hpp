#pragma once

#include "shell/base_ui.hpp"

// Leads to the world's chat, private messages, invitations and news, and marks where something new waits.
class MsgMenu : public BaseUI {
public:
    explicit MsgMenu(Session& session);

protected:
    void onEnter() override;

private:
    void updateMarks();
};
