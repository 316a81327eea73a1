#pragma once

#include "shell/base_ui.hpp"

// The ground of the sign-in: the gate at night, the versions, what is being loaded, and a hint that may wait
// for a tap.
class LoginView : public BaseUI {
public:
    explicit LoginView(Session& session);

    // Versions; nothing is said of one without a name.
    void showInstalled(const std::string& version);
    void showNewest(const std::string& version);
    // The empty text hides it.
    void showHint(const std::string& text);
    // The next tap anywhere, and only that.
    void onNextTap(std::function<void()> action);
    void dropTap() { setTakesTouches(false); }

    void showLoading(bool shown);
    void fadeLoading();
    // What is being loaded, and how far that is.
    void showTask(const std::string& text);
    void showProgress(const std::string& text, double percent);

private:
    // For developers: whose server is used.
    void initServerBoxes();

    Node& loading = widget("loading");
    Label& toVersionTxt = widget<Label>("toVersionTxt");
    Label& progressTxt = widget<Label>("progressTxt");
    Label& versionCheckTxt = widget<Label>("versionCheckTxt");
    Bar& progressBar = widget<Bar>("ProgressBar");
    Node& lightImg = widget("lightImg");
    const float lightStart = lightImg.position().x;
};
