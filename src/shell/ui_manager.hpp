#pragma once

#include "shell/base_ui.hpp"

// Windows that exclude each other: a new one closes the open one, and asking for the open one only closes it.
class UIManager : public Owner {
public:
    explicit UIManager(Session& session) : session(session) {}

    // The new window, or none when the call closed it.
    template <class Window, class... Args>
    Window* showWindow(Args&&... args) {
        BaseUI* const open = static_cast<BaseUI*>(shown.lock().get());
        shown.reset();
        if (open) open->close();
        if (dynamic_cast<Window*>(open)) return nullptr;
        Window& window = session.panels.popUIToRoot<Window>(std::forward<Args>(args)...);
        shown = window.weak_from_this();
        return &window;
    }

private:
    Session& session;
    std::weak_ptr<Node> shown;
};
