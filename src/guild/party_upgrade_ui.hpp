#pragma once

#include "shell/base_dialog.hpp"

// What the guild's next level takes and brings.
class PartyUpgradeUI : public BaseDialog {
public:
    explicit PartyUpgradeUI(Session& session);

private:
    void rise();
};
