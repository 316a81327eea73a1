#pragma once

#include "config/config_progress.hpp"
#include "engine/ui/scroll_view.hpp"
#include "rise/cultivation_tab.hpp"
#include "rise/gains.hpp"

// A page with eight points that open one after the other, on a map that scrolls. A tap chooses one, which
// gets a ring and tells what it gives.
class WayTab : public CultivationTab {
public:
    static constexpr int points = 8;

protected:
    // On low screens the map is drawn in `lowScale`.
    WayTab(Session& session, const std::string& layout, float lowScale = 1);

    void onEnter() override;
    void update() override;

    // How many are open.
    virtual int opened() const = 0;
    int next() const { return std::min(opened() + 1, points); }
    Node& point(int number) const { return *buttons[size_t(number - 1)]; }

    // Beside the chosen one.
    void showTip(const std::string& name, double percent, const std::vector<Gain>& gains);
    // It runs to what it is now.
    void countFrom(double percent);

    Node& map = widget("map");

private:
    void scrollToPoint();
    Node& tip();
    void hideCoveredNames();

    const float lowScale;
    ScrollView& scroll = widget<ScrollView>("scroll");
    const std::vector<Button*> buttons = widgets<Button>("point", points);
    Node& ring = widget("ring");
    double shownPercent = 0;
};
