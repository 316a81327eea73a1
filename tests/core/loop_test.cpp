#include "core/loop.hpp"

#include <gtest/gtest.h>

#include <optional>
#include <stdexcept>
#include <string>

#include "core/events.hpp"
#include "support/expected_log.hpp"

static void frames(Loop& loop, int count) {
    for (int i = 0; i < count; ++i) loop.frame();
}

namespace {

struct Panel : Owner {};

TEST(Loop, DelayedCallsRunWhenDueInTheOrderAskedFor) {
    Loop loop;
    std::string order;
    Panel panel;
    loop.delayCall(
        1, [&] { order += "slow "; }, panel);
    loop.delayCall(
        0.5,
        [&] {
            order += "first ";
            loop.delayCall(
                0, [&] { order += "nested "; }, panel);  // reached in the same walk
        },
        panel);
    loop.delayCall(
        0.5, [&] { order += "second "; }, panel);
    frames(loop, 29);
    EXPECT_EQ(order, "");
    frames(loop, 1);
    EXPECT_EQ(order, "first second nested ");
    frames(loop, 30);
    EXPECT_EQ(order, "first second nested slow ");
}

TEST(Loop, TimersKeepTheRemainderAndMayCancelThemselves) {
    Loop loop;
    int ticks = 0, once = 0;
    Panel panel;
    loop.schedule(
        1, [&](double) { ++ticks; }, panel);
    Loop::TimerId id = 0;
    id = loop.schedule(
        0,
        [&](double) {
            ++once;
            loop.unschedule(id);
            loop.schedule(
                0, [&](double) { once += 10; }, panel);  // first runs in the next frame
        },
        panel);
    loop.frame();
    EXPECT_EQ(once, 1);
    loop.frame();
    EXPECT_EQ(once, 11);
    frames(loop, 3598);
    EXPECT_EQ(ticks, 60);
}

TEST(Loop, NothingReachesAnOwnerThatEnded) {
    Loop loop;
    Events events;
    constexpr Event<> updated{"updated"};
    int calls = 0;
    const auto count = [&](auto&&...) { ++calls; };
    std::optional<Panel> panel(std::in_place);
    loop.delayCall(0, count, *panel);
    loop.schedule(0, count, *panel);
    loop.answer(count, *panel);
    loop.addStep(count, *panel);
    events.listen(updated, count, *panel);
    panel.reset();
    loop.deliver();
    loop.frame();
    events.post(updated);
    EXPECT_EQ(calls, 0);
}

TEST(Loop, ALateProgramRunsFourFramesAndDropsTheRest) {
    Loop loop;
    loop.advance(10);
    EXPECT_EQ(loop.frameNumber(), 4u);
    loop.advance(0.1);  // 0.1 s are six frames, of which the fifth and sixth are dropped
    EXPECT_EQ(loop.frameNumber(), 8u);
}

TEST(Loop, AScreenThatWaversShowsOneFrameEachTime) {
    Loop loop;
    for (const double waver : {0.001, -0.002, 0.002, -0.003, 0.004, -0.002}) {
        const std::uint32_t before = loop.frameNumber();
        loop.advance(Loop::frameTime + waver);
        EXPECT_EQ(loop.frameNumber(), before + 1);
    }
}

static void fail() { throw std::runtime_error("out of pills"); }

TEST(Loop, GoesOnAfterAnExceptionAndTellsItsPlace) {
    ExpectedLog log;
    Loop loop;
    Panel panel;
    int ticks = 0;
    const auto tick = [&](double) {
        ++ticks;
        fail();
    };
    loop.schedule(0, tick, panel);
    loop.delayCall(
        0, [] { fail(); }, panel);
    frames(loop, 3);
    EXPECT_EQ(ticks, 3);
    EXPECT_EQ(log.lines.size(), 2u);  // each once
    for (const std::string& line : log.lines) {
        EXPECT_NE(line.find("GoesOnAfterAnException"), line.npos) << line;
        EXPECT_NE(line.find("out of pills"), line.npos) << line;
    }
}

TEST(Events, ListenersAreCalledAtOnceInTheirOrder) {
    Events events;
    constexpr Event<int, std::string> level{"level"};
    Panel panel;
    std::string heard;
    events.listen(
        level, [&](int number, auto&&) { heard += std::to_string(number); }, panel);
    events.listen(
        level, [&](int, const std::string& word) { heard += word; }, panel);
    events.post(level, 7, "up");
    events.post(level, 8, "down");
    EXPECT_EQ(heard, "7up8down");
}

}  // namespace
