#pragma once

#include "shell/base_ui.hpp"

namespace Hub {

inline constexpr HubEvent<> update_debug_server{"update_debug_server"};  // a tester chose another line

}  // namespace Hub

// The chosen server line, and the button that enters it.
class ServerUI : public BaseUI {
public:
    // `enter` may run several times: a refused player tries again.
    ServerUI(Session& session, std::function<void()> enter);

private:
    int firstLine() const;
    void setServerView(int line);
};
