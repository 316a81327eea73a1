#pragma once

#include "shell/base_dialog.hpp"

// Writes the signature that others read, in a text box of the device that lies over the window while that
// stands open.
class DialogSign : public BaseDialog {
public:
    explicit DialogSign(Session& session);

protected:
    void runOutAnim(const std::function<void()>& ended) override;
    void onExit() override { removeBox(); }

private:
    void showBox();
    static void removeBox();
    void save();
};
