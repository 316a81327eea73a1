#pragma once

#include "shell/base_ui.hpp"

// Tells that this version of the program is too old. Only the store leads on, so nothing closes it.
class UpdateAlert : public BaseUI {
public:
    static constexpr int z = 1000;

    // "&" stands for a line break.
    UpdateAlert(Session& session, std::string text);
};
