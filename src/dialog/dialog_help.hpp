#pragma once

#include "shell/base_dialog.hpp"

// How a feature works: the texts PREFIX_1, PREFIX_2 … of the text table, as far as they go without a gap.
class DialogHelp : public BaseDialog {
public:
    DialogHelp(Session& session, const std::string& prefix);
};
