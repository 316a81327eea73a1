#include "rise/way_tab.hpp"

#include <algorithm>

#include "core/string_utils.hpp"
#include "shell/anim_utils.hpp"

using namespace actions;

static constexpr GameConst::Animation circle{"animation/ui/CircleAnimation.csb"};

WayTab::WayTab(Session& session, const std::string& layout, float lowScale)
    : CultivationTab(session, layout), lowScale(lowScale) {
    ring.add(session.armatures.create(circle)).play("Animation1");
    for (int i = 1; i <= points; ++i) point(i).onClick([this, i] { choose(i); });
}

void WayTab::onEnter() {
    CultivationTab::onEnter();
    // On a high screen the map stands on its foot.
    constexpr float low = 500;
    const Size view = scroll.size();
    map.setScale(view.height < low ? lowScale : 1);
    map.setEdges({.bottom = 0, .centerX = 0});
    for (Button* point : buttons)  // words stay as large as they are
        widget(*point, "name").setScale(1 / map.scaleX());
    for (const char* half : {"leftTip", "rightTip"}) widget(half).setScale(1 / map.scaleX());
    scroll.setContentSize({view.width, std::max(view.height, map.size().height * map.scaleY())});
    if (!chosen) return;
    scrollToPoint();
    hideCoveredNames();
}

void WayTab::update() {
    ring.stopActions();
    ring.run(moveTo(0.3f, point(chosen).position()).ease(Ease::sineOut));
    scrollToPoint();
}

void WayTab::scrollToPoint() {
    const float view = scroll.size().height, scale = map.scaleY();
    const float hidden = std::max(map.size().height * scale - view, 0.f);
    const float below = std::clamp(point(chosen).position().y * scale - view / 2, 0.f, hidden);
    constexpr float worthIt = 60;  // less would only cut off the lowest name
    scroll.scrollTo(below < worthIt ? 0 : -below, 0.5f);
}

// Each half of the map has one of its own.
Node& WayTab::tip() {
    constexpr float middle = 300;
    return widget(point(chosen).position().x > middle ? "rightTip" : "leftTip");
}

void WayTab::showTip(const std::string& name, double percent, const std::vector<Gain>& gains) {
    constexpr float head = 44, line = 26, border = 24;
    for (const char* half : {"leftTip", "rightTip"}) widget(half).setVisible(false);
    Node& tip = this->tip();
    tip.setVisible(true);
    tip.setPosition(point(chosen).position());
    widget<Label>(tip, "nameTxt").setText(name);
    widget<Label>(tip, "percentTxt").stopActions();
    widget<Label>(tip, "percentTxt").setText(StringUtils::text(percent) + "%");
    shownPercent = percent;
    showGains(tip, gains);
    // As large as what it says.
    float width = 130;
    for (size_t i = 1; i <= gains.size(); ++i)
        width = std::max(width, widget(tip, "gain" + std::to_string(i)).size().width + border);
    widget(tip, "ground").setSize({width, head + line * float(gains.size()) + (gains.empty() ? 0 : 14)});
    widget(tip, "line").setVisible(!gains.empty());
    hideCoveredNames();
}

// Half a name beside the tip would look like a mistake.
void WayTab::hideCoveredNames() {
    const auto place = [](const Node& node) { return node.worldTransform().bounds(node.bounds()); };
    const Rect ground = place(widget(tip(), "ground"));
    for (Button* point : buttons) {
        Node& name = widget(*point, "name");
        const Rect covered = place(name).intersection(ground);
        name.setOpacity(covered.width > 0 && covered.height > 0 ? 0 : 255);
    }
}

void WayTab::countFrom(double percent) {
    AnimUtils::count(widget<Label>(tip(), "percentTxt"), percent, shownPercent, "", 0, "%");
}
