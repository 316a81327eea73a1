// What a frame may cost, as counts. tests/benchmark/ measures the time.
#include <gtest/gtest.h>

#include "engine/armature/armature.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/label.hpp"
#include "support/allocations.hpp"
#include "support/test_engine.hpp"

using namespace actions;

namespace {

class Speed : public testing::Test {
protected:
    Speed() { test.renderer().shown = true; }

    TestEngine test{PROJECT_FOLDER};
};

TEST_F(Speed, AStillScreenUploadsNothing) {
    test.scene().add(test.engine.layouts.load("tests/shots/friends"));
    test.frames(2);
    test.engine.draw();
    const int draws = test.renderer().draws, writes = test.renderer().writes;
    for (int i = 0; i < 60; ++i) {
        test.frames(1);
        test.engine.draw();
    }
    EXPECT_GT(writes, 10);
    EXPECT_EQ(test.renderer().draws, draws);
    EXPECT_EQ(test.renderer().writes, writes);
}

TEST_F(Speed, AFrameInWhichThingsMoveAllocatesNothing) {
    Node& scene = test.scene();
    test.engine.armatures.add("animation/battle/player/front_nan_lqfr");
    Armature& figure = scene.add(make<Armature>("front_nan_lqfr"));
    figure.play(test.engine.armatures.find("front_nan_lqfr")->movements.front().name);
    Node& button = scene.add(make<Button>("ui/kit/btn_green_0"));
    button.add(make<Label>("添加道友", 24)).setOutline(black, 2);
    button.run(forever(sequence(parallel(moveBy(0.1f, {20, 0}), fadeTo(0.1f, 100)),
                                parallel(moveBy(0.1f, {-20, 0}), fadeTo(0.1f, 255)), call([] {}))));
    const auto show = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            test.frames(1);
            test.engine.draw();
        }
    };
    show(60);
    allocations = 0;
    show(60);
    EXPECT_EQ(allocations, 0);
    EXPECT_GT(test.renderer().draws, 110);
}

// Pictures and letters share their textures, so that the graphics card is called a few times only.
TEST_F(Speed, AScreenIsDrawnWithAFewCalls) {
    test.scene().add(test.engine.layouts.load("tests/shots/friends"));
    test.frames(2);
    EXPECT_LE(test.picture().batches.size(), 12u);
    EXPECT_GT(test.picture().quads.size(), 50u);
}

}  // namespace
