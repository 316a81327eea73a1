// The tree of nodes and the scenes: who is there, who is told, who is seen.
#include <gtest/gtest.h>

#include "engine/armature/armature.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/label.hpp"
#include "support/test_engine.hpp"

using namespace actions;

namespace {

// Writes down what happens to it: "+name" at the entry, "-name" at the exit.
class Diary : public Scene {
public:
    Diary(std::string& text, const std::string& called) : text(text) { name = called; }
    void onTransitionEnd() override { text += "=" + name; }

protected:
    void onEnter() override { text += "+" + name; }
    void onExit() override { text += "-" + name; }

private:
    std::string& text;
};

TEST(Node, MayRemoveItselfAndItsParentInItsOwnTouch) {
    TestEngine test;
    Node& panel = test.scene().add(make<Layout>(Size{100, 100}));
    Button& close = panel.add(make<Button>());
    close.setSize({50, 50});
    close.setPosition(50, 50);
    int calls = 0;
    close.onTouch([&](Node& sender, Touch phase) {
        ++calls;
        if (phase != Touch::ended) return;
        sender.onTouch([&](Node&, Touch) { calls += 100; });
        panel.removeFromParent();
        EXPECT_EQ(sender.size().width, 50);  // still valid here
    });
    test.tap(close);
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(test.scene().children().empty());
    test.frames(1);
    test.tap({50, 50});
    EXPECT_EQ(calls, 2);
}

TEST(Node, AnActionStartedInATouchTakesItsFirstStepInTheNextFrame) {
    TestEngine test;
    Node& panel = test.scene().add(make<Layout>(Size{100, 100}));
    panel.onClick([&] { panel.run(removeSelf()); });
    test.tap(panel);
    EXPECT_EQ(test.scene().children().size(), 1u);
    test.frames(1);
    EXPECT_TRUE(test.scene().children().empty());
}

TEST(Node, EntersAndExitsOncePerChangeWhateverTheHooksDo) {
    std::string told;
    TestEngine test;
    Node& panel = test.scene().add(make<Node>());
    const auto outer = make<Diary>(told, "o"), inner = make<Diary>(told, "i"), late = make<Diary>(told, "l"),
               dropped = make<Diary>(told, "d"), last = make<Diary>(told, "x");
    outer->add(inner);
    outer->add(dropped);
    outer->setHooks(
        [&] {
            outer->add(late);
            dropped->removeFromParent();  // before its turn: it gets no call at all
        },
        [] {});
    inner->setHooks({}, [&] {
        late->removeFromParent();
        outer->add(last);  // too late to enter
    });
    panel.add(outer);
    EXPECT_EQ(told, "+o+l+i");
    told.clear();
    outer->removeFromParent();
    EXPECT_EQ(told, "-i-l-o");
    EXPECT_FALSE(last->isOnStage());
}

TEST(Node, GoesOnWithEndlessMotionsAndNothingElseWhenItIsAddedAgain) {
    TestEngine test;
    const auto panel = make<Layout>(Size{100, 100});
    int taps = 0, ticks = 0;
    panel->onClick([&] { ++taps; });
    panel->every(0, [&] { ++ticks; });
    test.scene().add(panel);
    panel->run(forever(rotateBy(1, 360)));
    panel->run(moveBy(1, {60, 0}));
    test.frames(3);
    panel->removeFromParent();
    const float turned = panel->rotation();
    const Vec2 place = panel->position();
    test.scene().add(panel);
    test.frames(3);
    EXPECT_GT(turned, 0);
    EXPECT_GT(panel->rotation(), turned);
    EXPECT_EQ(panel->position(), place);
    panel->stopActions();
    panel->setRotation(0);
    test.tap(*panel);
    EXPECT_EQ(ticks, 3);
    EXPECT_EQ(taps, 1);
}

TEST(Node, CopiesComeWithChildrenAndHandlersButWithoutMotionsAndFields) {
    TestEngine test;
    Node& row = test.scene().add(make<Layout>(Size{200, 50}));
    Button& buy = row.add(make<Button>());
    buy.name = "buy";
    buy.setSize({40, 40});
    buy.setData("id", 7);
    buy.run(forever(rotateBy(1, 360)));
    Node* pressed = nullptr;
    buy.onTouch([&](Node& sender, Touch) { pressed = &sender; });
    Node& copy = test.scene().add(row.clone());
    copy.setPosition(0, 200);
    Node* const other = copy.find("buy");
    ASSERT_TRUE(other && other != &buy);
    EXPECT_FALSE(other->hasActions());
    EXPECT_EQ(other->data<int>("id"), 0);
    test.tap(*other);
    EXPECT_EQ(pressed, other);
}

TEST(Node, PlacesAreRightForNodesThatNobodyEverSaw) {
    TestEngine test;
    const auto outer = make<Node>();
    outer->setPosition(100, 50);
    outer->setScale(2, -1);
    outer->setVisible(false);
    Node& inner = outer->add(make<Layout>(Size{10, 10}));
    inner.setRotation(90);  // clockwise: its x axis points down
    EXPECT_NEAR(inner.toWorld({5, 0}).x, 100, 1e-3);
    EXPECT_NEAR(inner.toWorld({5, 0}).y, 55, 1e-3);
    EXPECT_NEAR(inner.toNode({100, 55}).x, 5, 1e-3);
    outer->setScale(0);
    EXPECT_EQ(inner.toNode({100, 55}), Vec2{});
}

// The colours of the quads on the screen, from back to front.
std::vector<std::pair<int, int>> shown(TestEngine& test) {
    std::vector<std::pair<int, int>> all;
    for (const Quad& quad : test.picture().quads) all.emplace_back(quad.corners[0].r, quad.corners[0].a);
    return all;
}

std::shared_ptr<Layout> plate(int red, float opacity = 255) {
    auto result = make<Layout>(Size{10, 10});
    result->setBackground({std::uint8_t(red), 0, 0}, opacity);
    return result;
}

TEST(Drawing, LaterAndHigherNodesAreInFront) {
    TestEngine test;
    Node& parent = test.scene().add(plate(1));
    parent.add(plate(5), 1);
    Node& moved = parent.add(plate(3));
    parent.add(plate(4));
    parent.add(plate(0), -1);
    moved.add(plate(9), -1);
    using Shades = std::vector<std::pair<int, int>>;
    EXPECT_EQ(shown(test), (Shades{{0, 255}, {1, 255}, {9, 255}, {3, 255}, {4, 255}, {5, 255}}));
    moved.setZ(2);
    EXPECT_EQ(shown(test), (Shades{{0, 255}, {1, 255}, {4, 255}, {5, 255}, {9, 255}, {3, 255}}));
}

TEST(Drawing, OpacityReachesChildrenUnlessSwitchedOff) {
    TestEngine test;
    Node& dialog = test.scene().add(plate(200, 0));  // black at 0: nothing of its own is seen
    dialog.add(plate(255));
    using Shades = std::vector<std::pair<int, int>>;
    EXPECT_EQ(shown(test), (Shades{{255, 255}}));
    dialog.setOpacity(51);
    EXPECT_EQ(shown(test), (Shades{{51, 51}}));  // colours are premultiplied
    dialog.setCascadesOpacity(false);
    EXPECT_EQ(shown(test), (Shades{{255, 255}}));
}

TEST(Drawing, WhatMovedWhileItWasCutOffIsRightWhenItIsSeenAgain) {
    TestEngine test;
    Node& window = test.scene().add(make<Layout>(Size{100, 100}));
    window.setClips(true);
    Node& list = window.add(make<Layout>(Size{50, 50}));
    list.setClips(true);
    list.add(plate(7));
    list.setPosition(0, 300);
    EXPECT_TRUE(shown(test).empty());
    window.setClips(false);
    ASSERT_EQ(test.picture().quads.size(), 1u);
    EXPECT_EQ(test.picture().quads[0].corners[0].y, 300);
}

TEST(Director, OldScenesExitBeforeNewOnesEnterAndRunAgainAfterAPop) {
    std::string told;
    TestEngine test;
    Director& director = test.engine.director;
    director.replaceScene(make<Diary>(told, "home"));
    Node& home = test.scene();
    home.add(make<Diary>(told, "panel"));
    told.clear();

    director.pushScene(make<Diary>(told, "fight"));
    EXPECT_EQ(told, "-panel-home+fight=fight");
    told.clear();
    director.popScene();
    home.add(make<Diary>(told, "tip"));  // the result is shown at once, on the scene below
    EXPECT_EQ(told, "-fight+home+panel=home+tip");
    EXPECT_EQ(director.runningScene(), &home);
}

TEST(Director, FadesKeepTheSameOrderAndLetNothingThrough) {
    std::string told;
    TestEngine test;
    Director& director = test.engine.director;
    director.replaceScene(make<Diary>(told, "home"));
    told.clear();
    director.replaceScene(make<Diary>(told, "fight"), {0.3f});
    EXPECT_EQ(told, "-home+fight");
    int taps = 0;
    test.scene().setSize({640, 960});
    test.scene().onClick([&] { ++taps; });
    test.tap({10, 10});
    test.frames(17);
    EXPECT_EQ(told, "-home+fight");
    test.frames(1);
    EXPECT_EQ(told, "-home+fight=fight");
    test.tap({10, 10});
    EXPECT_EQ(taps, 1);

    // A change in the middle of a fade ends it; one asked for by a hook waits for its turn.
    told.clear();
    const auto guide = make<Diary>(told, "guide");
    guide->setHooks([&] { director.replaceScene(make<Diary>(told, "login")); }, {});
    director.pushScene(make<Diary>(told, "map"), {1, white});
    test.frames(5);
    director.replaceScene(guide);
    EXPECT_EQ(told, "-fight+map-map+guide=guide-guide+login=login");
    EXPECT_FALSE(director.isFading());
    told.clear();
    director.restart(make<Diary>(told, "start"));  // the covered fight is gone without another call
    EXPECT_EQ(told, "-login+start=start");
    director.popScene();
    EXPECT_EQ(test.scene().name, "start");
}

TEST(Director, CoveredScenesStandStill) {
    TestEngine test;
    Node& cloud = test.scene().add(make<Node>());
    cloud.run(moveBy(1, {60, 0}));
    test.frames(20);
    test.engine.director.pushScene(make<Scene>());
    test.frames(100);
    EXPECT_NEAR(cloud.position().x, 20, 0.01);
    test.engine.director.popScene();
    test.frames(40);
    EXPECT_NEAR(cloud.position().x, 60, 0.01);
    EXPECT_FALSE(cloud.hasActions());
}

TEST(Node, AVisitEndsWhenTheNodeLeaves) {
    TestEngine test;
    const auto panel = make<Node>();
    test.scene().add(panel);
    int kept = 0, visits = 0;
    for (int i = 0; i < 2; ++i) {
        test.engine.loop.delayCall(
            0, [&] { ++kept; }, *panel);
        test.engine.loop.delayCall(
            0, [&] { ++visits; }, panel->visit());
        if (i == 0) panel->removeFromParent();
        test.frames(1);
        if (i == 0) test.scene().add(panel);
    }
    EXPECT_EQ(kept, 2);
    EXPECT_EQ(visits, 1);
}

TEST(Session, NothingOfItRunsOnceATimerHasEndedIt) {
    struct Session : Owner {};
    TestEngine test;
    Loop& loop = test.engine.loop;
    auto session = std::make_unique<Session>();
    int after = 0;
    const auto count = [&](auto&&...) { after += session == nullptr; };
    loop.schedule(
        0, [&](double) { session.reset(); }, *session);
    loop.schedule(0, count, *session);
    loop.delayCall(0.5, count, *session);
    test.engine.http->send({"https://game.example/"}, count, *session);
    test.frames(1);
    test.http().answer("late");
    test.seconds(1);
    EXPECT_EQ(session, nullptr);
    EXPECT_EQ(after, 0);
}

TEST(Screen, IsAsHighAsTheDeviceAsksFor) {
    const struct {
        int width, height;
        float expected;
    } devices[] = {{1080, 1920, 1137.7778f}, {1536, 2048, 960}, {640, 960, 960}, {600, 1200, 1280}};
    for (const auto& [width, height, expected] : devices)
        EXPECT_FLOAT_EQ(Screen(width, height).size().height, expected);
    Screen screen(640, 960);
    screen.resize(1920, 1440);  // a wide window: bands at the sides
    EXPECT_EQ(screen.toDesign({480, 1440}), (Vec2{0, 0}));
    EXPECT_EQ(screen.toDevice({0, 0, 640, 960}), (Rect{480, 0, 960, 1440}));
}

}  // namespace
