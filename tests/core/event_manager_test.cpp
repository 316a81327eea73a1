#include "core/event_manager.hpp"

#include <gtest/gtest.h>

#include <optional>

namespace {

struct Listener : Owner {};

TEST(EventManager, TheLatestRegistrationHoldsTheName) {
    EventManager hub;
    constexpr HubEvent<bool> updateBag{"updateBag"};
    Listener old, young;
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
    EventManager hub;
    constexpr HubEvent<> autoLogin{"autoLogin"};
    std::optional<Listener> panel(std::in_place);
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

}  // namespace
