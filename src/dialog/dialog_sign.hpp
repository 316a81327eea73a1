#pragma once

#include "shell/base_dialog.hpp"

// Writes the signature that others read, in a text box of the device that lies over the window while that
// stands open.
class DialogSign : public BaseDialog {
public:
    explicit DialogSign(Session& session);

    void close(std::function<void()> closed = {}) override;

protected:
    void onExit() override { removeBox(); }

private:
    void showBox();
    static void removeBox();
    void save();
};
