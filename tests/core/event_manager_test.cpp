#include "core/event_manager.hpp"

#include <gtest/gtest.h>

#include <optional>

namespace {

struct Panel : Owner {
    bool isShow = true;
};

TEST(EventManager, TheLatestRegistrationHoldsTheName) {
    const SetClock clock(100);
    EventManager hub(clock);
    constexpr HubEvent<bool> updateBag{"updateBag"};
    Panel old, young;
    std::string heard;
    hub.push(
        updateBag, [&](bool) { heard += "old "; }, old);
    hub.push(
        updateBag, [&](bool all) { heard += all ? "all " : "page "; }, young);
    hub.pop(updateBag, old);  // a closing panel gives up only its own name
    hub.call(updateBag, true);
    EXPECT_EQ(heard, "all ");
    hub.pop(updateBag, young);
    hub.call(updateBag, false);
    EXPECT_EQ(heard, "all ");
}

TEST(EventManager, ACallbackMayGiveItsNameUp) {
    const SetClock clock(100);
    EventManager hub(clock);
    constexpr HubEvent<> autoLogin{"autoLogin"};
    std::optional<Panel> panel(std::in_place);
    int calls = 0;
    hub.push(
        autoLogin,
        [&] {
            hub.pop(autoLogin, *panel);
            ++calls;
        },
        *panel);
    hub.call(autoLogin);
    hub.push(
        autoLogin, [&] { ++calls; }, *panel);
    panel.reset();
    hub.call(autoLogin);
    EXPECT_EQ(calls, 1);
}

TEST(EventManager, TheBackKeyClosesOneScreenAtATimeFromTheFront) {
    SetClock clock(100);
    EventManager hub(clock);
    Panel search, sweep;
    std::string closed;
    const auto add = [&](std::string_view name, Panel& panel) {
        hub.pushBackKeyEvent(
            name,
            [&closed, &panel, name] {
                closed += name;
                panel.isShow = false;
            },
            [&panel] { return panel.isShow; }, panel);
    };
    add("sweepBackKeyClick", sweep);
    add("friendSearchBackKeyClick", search);
    EXPECT_FALSE(hub.callBackKeyEvent());
    EXPECT_EQ(closed, "friendSearchBackKeyClick");
    clock.set(101);
    EXPECT_FALSE(hub.callBackKeyEvent());  // too soon: taken without effect
    EXPECT_TRUE(sweep.isShow);
    clock.set(102);
    EXPECT_FALSE(hub.callBackKeyEvent());
    EXPECT_FALSE(sweep.isShow);
    EXPECT_TRUE(hub.callBackKeyEvent());
}

}  // namespace
