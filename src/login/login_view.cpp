#include "login/login_view.hpp"

#include <algorithm>
#include <cmath>

#include "core/random.hpp"
#include "login/server_ui.hpp"

using namespace actions;

// A bank of mist that wanders past the gate.
static NodeRef makeMist(Random& random, Size air) {
    auto mist = make<Image>("ui/kit/mist");
    mist->setOpacity(0);
    mist->setScale(float(random.between(10, 16)) / 10);
    const Vec2 start{float(random.between(-200, int(air.width) - 200)),
                     air.height * float(random.between(30, 48)) / 100};
    const auto time = float(random.between(14, 22));
    mist->run(forever(sequence(
        place(start), parallel(moveBy(time, {240, 0}), sequence(fadeTo(time / 2, 200), fadeOut(time / 2))),
        delay(float(random.between(0, 4))))));
    return mist;
}

// A petal that tumbles down across the whole screen.
static NodeRef makePetal(Random& random, Size air) {
    auto petal = make<Image>("scene/1000" + std::to_string(random.between(1, 4)) + ".png");
    petal->setScale(float(random.between(14, 30)) / 100);
    petal->setOpacity(float(random.between(140, 255)));
    const Vec2 start{float(random.between(-250, int(air.width))), air.height + 30};
    const auto time = float(random.between(9, 16));
    const float drift = float(random.between(120, 320)), fall = air.height + 60;
    petal->setPosition(start);
    petal->run(sequence(
        delay(float(random.between(0, 90)) / 10),
        forever(sequence(place(start),
                         curveBy(time, {drift, -fall / 3}, {-drift / 3, -fall * 2 / 3}, {drift, -fall})))));
    petal->run(forever(rotateBy(float(random.between(4, 9)), random.between(0, 1) ? 360 : -360)));
    return petal;
}

LoginView::LoginView(Session& session) : BaseUI(session, "BaseLogin") {
    Random random;
    Node& air = widget("air");
    for (int i = 0; i < 4; ++i) air.add(makeMist(random, air.size()));
    for (int i = 0; i < 14; ++i) air.add(makePetal(random, air.size()));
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

void LoginView::showHint(const std::string& text) {
    versionCheckTxt.setText(text);
    versionCheckTxt.setVisible(!text.empty());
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
