#pragma once

#include "shell/base_dialog.hpp"

// What the guild's leaders tell: a number for a chat elsewhere, the notice for members, a declaration for
// all.
class PartyEditUI : public BaseDialog {
public:
    explicit PartyEditUI(Session& session);
};
