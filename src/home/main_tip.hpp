#pragma once

#include <ctime>

#include "shell/base_ui.hpp"

// The player in numbers, for as long as the header is held.
class MainTip : public BaseUI {
public:
    explicit MainTip(Session& session);

    void show();
    void leave();

private:
    void updateView();
    void updateTime();

    std::time_t shownTime = 0;
};
