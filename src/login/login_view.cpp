#include "login/login_view.hpp"

#include <algorithm>
#include <cmath>

#include "login/air.hpp"
#include "login/server_ui.hpp"

using namespace actions;

LoginView::LoginView(Session& session) : BaseUI(session, "BaseLogin") {
    fillAir(widget("air"));
    initServerBoxes();
}

void LoginView::initServerBoxes() {
    constexpr int count = 5;
    const auto boxes = widgets<CheckBox>("selectboy", count);
    const auto choose = [this, boxes](int number) {
        session.model.identity.debugServerId = number;
        session.model.keys.setInteger("server_index", number);
        session.model.eventManager.call(Hub::update_debug_server);
        for (int i = 1; i <= count; ++i) {
            boxes[i - 1]->setSelected(i == number);
            boxes[i - 1]->setTakesTouches(i != number);
        }
    };
    for (int i = 1; i <= count; ++i) boxes[i - 1]->onChange([choose, i](bool) { choose(i); });
    const bool visible = session.settings.SERVER_SELECT_VISIBLE;
    widget("selectContainer").setVisible(visible);
    choose(visible ? std::clamp(session.model.keys.getInteger("server_index"), 1, count) : count);
}

void LoginView::showInstalled(const std::string& version) {
    widget<Label>("curVersionTxt").setText(version);
    widget("installed").setVisible(!version.empty());
}

void LoginView::showNewest(const std::string& version) {
    widget<Label>("newVersionTxt").setText(version);
    widget("newest").setVisible(!version.empty());
}

void LoginView::showHint(const std::string& text) {
    versionCheckTxt.setText(text);
    for (Node* shown : {&widget("hintBg"), static_cast<Node*>(&versionCheckTxt)})
        shown->setVisible(!text.empty());
}

void LoginView::onNextTap(std::function<void()> action) {
    onClick([this, action = std::move(action)] {
        dropTap();
        action();
    });
}

void LoginView::showLoading(bool shown) {
    loading.stopActions();
    loading.setOpacity(255);
    loading.setVisible(shown);
}

void LoginView::fadeLoading() { loading.run(fadeOut(0.2f)); }

void LoginView::showTask(const std::string& text) { toVersionTxt.setText(text); }

void LoginView::showProgress(const std::string& text, double percent) {
    progressTxt.setText(text);
    progressBar.setPercent(std::floor(percent));
    lightImg.setPosition(lightStart + progressBar.size().width * float(progressBar.percent() / 100),
                         lightImg.position().y);
}
