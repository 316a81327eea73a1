#pragma once

#include "shell/base_ui.hpp"

// The chosen server line, and the button that enters it.
class ServerUI : public BaseUI {
public:
    // `enter` may run several times: a refused player tries again.
    ServerUI(Session& session, std::function<void()> enter);

private:
    int firstLine() const;
    void setServerView(int line);
};
