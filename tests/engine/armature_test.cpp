#include "engine/armature/armature.hpp"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/ui/image.hpp"
#include "support/expected_log.hpp"
#include "support/test_engine.hpp"

namespace {

constexpr const char* lamp = R"({
  "name": "lamp",
  "parts": [{"name": "chain"}, {"name": "shade", "parent": "chain", "position": [0, -60]}],
  "movements": [
    {"name": "idle", "frames": 10, "loop": true, "events": [[4, "tick"]], "tracks": []},
    {"name": "fall", "frames": 20, "loop": false, "events": [[15, "landed"], [0, "let go"], [99, "gone"]],
     "tracks": [{"part": "shade", "position": [[0, 0, -60], [20, 0, -300, "in"]]}]}]})";

class ArmatureTest : public testing::Test {
protected:
    ArmatureTest() {
        const auto file = test.folder.path / "program/res/animation/lamp.json";
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << lamp;
        test.engine.armatures.add("animation/lamp.csb");
    }
    Armature& add(const std::string& name) {
        Armature& figure = test.scene().add(make<Armature>(name));
        figure.onEvent([this](const std::string& event) { told += "(" + event + ")"; });
        figure.onComplete([this](const std::string& movement) { told += "[" + movement + "]"; });
        return figure;
    }

    std::string told;
    TestEngine test;
};

TEST_F(ArmatureTest, TellEventsInTimeOrderAndThenTheEnd) {
    Armature& figure = add("lamp");
    figure.setVisible(false);  // it plays on
    figure.play("fall");
    test.frames(1);
    EXPECT_EQ(told, "(let go)");
    test.frames(18);
    EXPECT_EQ(told, "(let go)(landed)");
    test.frames(30);
    EXPECT_EQ(told, "(let go)(landed)(gone)[fall]");
    told.clear();
    figure.play("idle");
    test.frames(25);
    EXPECT_EQ(told, "(tick)[idle](tick)[idle](tick)");
    told.clear();
    figure.play("fall");
    test.frames(5);
    figure.play("idle");  // the first one reports nothing more
    figure.pause();
    test.frames(9);
    figure.resume();
    test.frames(4);
    figure.stop();
    test.frames(20);
    EXPECT_EQ(told, "(let go)(tick)");
}

TEST_F(ArmatureTest, AHandlerMayPlaySomethingElse) {
    Armature& figure = add("lamp");
    figure.onComplete([&](const std::string& movement) {
        told += movement;
        figure.onComplete([&](const std::string&) { told += "!"; });
        figure.play("idle");
    });
    figure.play("fall");
    test.frames(31);
    EXPECT_EQ(told, "(let go)(landed)(gone)fall(tick)!");
}

TEST_F(ArmatureTest, WhatIsMissingReportsAllTheSame) {
    add("dragon").play("roar");
    EXPECT_EQ(told, "");
    test.frames(1);
    EXPECT_EQ(told, "()[roar]");
    add("lamp").play("fly");
    test.frames(5);
    EXPECT_EQ(told, "()[roar]()[fly]");
}

TEST_F(ArmatureTest, LiveOnWithoutTheirFile) {
    Armature& figure = add("lamp");
    test.engine.armatures.remove("animation/lamp");
    figure.play("fall");
    add("lamp").play("fall");  // too late for this one
    test.frames(1);
    EXPECT_EQ(told, "(let go)()[fall]");
    test.engine.armatures.add("animation/lamp");
    told.clear();
    add("lamp").play("fall");
    test.frames(2);
    EXPECT_EQ(told, "(let go)");
}

TEST(ArmatureLook, StandsBetweenItsChildrenInColoursOfItsOwn) {
    TestEngine test(PROJECT_FOLDER);
    test.renderer().shown = true;
    test.engine.armatures.add("animation/battle/player/front_nan_lqfr");
    Armature& figure = test.scene().add(make<Armature>("front_nan_lqfr"));
    figure.setEffect({.hue = 90});
    for (const int z : {1, 0, -1}) {  // z 0 is behind a figure, too
        auto plate = make<Layout>(Size{10, 10});
        plate->setBackground({std::uint8_t(z + 1), 0, 0});
        figure.add(std::move(plate), z);
    }
    const DrawList& picture = test.picture();
    ASSERT_EQ(picture.batches.size(), 3u);
    EXPECT_EQ(picture.batches[0].count, 2u);
    EXPECT_EQ(picture.batches[1].effect.hue, 90);
    EXPECT_GT(picture.batches[1].count, 5u);
    EXPECT_TRUE(picture.batches[2].effect.none());
    EXPECT_EQ(picture.quads.back().corners[0].r, 2);
}

// All files that come with the game, also those that hold no fighter.
TEST(ArmatureFiles, AreWhole) {
    ExpectedLog log;
    TestEngine test(PROJECT_FOLDER);
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(PROJECT_FOLDER "/res/animation")) {
        if (entry.path().extension() != ".json") continue;
        test.engine.armatures.add(std::filesystem::relative(entry.path(), PROJECT_FOLDER "/res"));
        ++files;
    }
    EXPECT_GT(files, 300);
    EXPECT_EQ(log.lines, std::vector<std::string>());
}

}  // namespace
