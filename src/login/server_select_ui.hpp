#pragma once

#include "shell/base_scroll.hpp"

// The two server lines, each with the player's character there.
class ServerSelectUI : public BaseScroll {
public:
    ServerSelectUI(Session& session, std::function<void(int line)> chosen);

private:
    void showLine(int line);
    void choose(int line);

    const std::function<void(int line)> chosen;
};
