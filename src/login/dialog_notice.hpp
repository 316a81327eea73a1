#pragma once

#include "shell/base_dialog.hpp"

// The game's announcements: a page that lies over the window while that stands open.
class DialogNotice : public BaseDialog {
public:
    explicit DialogNotice(Session& session);

protected:
    void runOutAnim(const std::function<void()>& ended) override;
    void onExit() override { engine().bridge->removeWebView(); }

private:
    void showPage();
};
