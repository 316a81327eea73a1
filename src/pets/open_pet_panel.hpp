#pragma once

#include "shell/base_dialog.hpp"

// Sells another place for pets.
class OpenPetPanel : public BaseDialog {
public:
    OpenPetPanel(Session& session, std::function<void()> bought);
};
