#pragma once

#include "shell/base_ui.hpp"

// The two server lines on a scroll that unrolls, each with the player's character there. A tap beside them
// rolls it up again.
class ServerSelectUI : public BaseUI {
public:
    ServerSelectUI(Session& session, std::function<void(int line)> chosen);

    void close(std::function<void()> closed = {}) override;

protected:
    void onEnter() override;

private:
    void showLine(int line);
    void choose(int line);

    const std::function<void(int line)> chosen;
    Node* paper;  // as much of the scroll as is unrolled
    Node* rods[2];
    bool closing = false;
};
