#pragma once

#include "shell/base_dialog.hpp"

// The order of the list of guilds: 1 the newest, 2 the highest first.
class PartySortUI : public BaseDialog {
public:
    PartySortUI(Session& session, int order, const std::function<void(int order)>& done);

private:
    void choose(int order);

    int chosen = 0;
};
