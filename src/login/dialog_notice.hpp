#pragma once

#include "shell/base_dialog.hpp"

// The game's announcements: a page that lies over the window while that stands open.
class DialogNotice : public BaseDialog {
public:
    explicit DialogNotice(Session& session);

    void close(std::function<void()> closed = {}) override;

protected:
    void onExit() override { engine().bridge->removeWebView(); }

private:
    void showPage();
};
