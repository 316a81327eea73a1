#include "guild/war/party_war_scene.hpp"

#include <gmock/gmock.h>

#include "support/test_game.hpp"
#include "support/war_report.hpp"

using testing::AllOf;
using testing::Contains;

namespace {

class WarSceneTest : public testing::Test {
protected:
    void watch(const Json& report) {
        engine().director.pushScene(make<WarScene>(game.session, report));
        game.frames(2);
        ASSERT_FALSE(isBack());
    }
    bool isBack() { return &game.scene() == below; }
    // For ten minutes at most.
    bool waitFor(const std::function<bool()>& isSo) {
        for (int frame = 0; frame < 36000 && !isSo(); ++frame) game.frames(1);
        return isSo();
    }

    TestGame game;
    Node* const below = &game.scene();
};

TEST_F(WarSceneTest, PlaysEachDuelAndLeadsBack) {
    watch(sampleWarReport(2, true));
    EXPECT_THAT(shownTexts(game.scene()),
                AllOf(Contains("青云门"), Contains("太虚剑宗"), Contains("清霜仙子"), Contains("独孤一剑")));
    EXPECT_EQ(std::ranges::count(shownTexts(game.scene()), "人数：2/2"), 2);
    EXPECT_TRUE(waitFor([&] { return std::ranges::count(shownTexts(game.scene()), "人数：1/2") > 0; }));
    EXPECT_TRUE(waitFor([&] { return isBack(); }));
    EXPECT_FALSE(game.session.net.inBattle);
}

TEST_F(WarSceneTest, IsLeftOnceAtAnyMoment) {
    for (const double seconds : {0.1, 1.5, 4.}) {
        watch(sampleWarReport(2));
        game.seconds(seconds);
        game.tap("skipBtn");
        gameScene()->onBackKey();
        ASSERT_TRUE(waitFor([&] { return isBack(); })) << seconds;
        game.seconds(3);
        EXPECT_TRUE(isBack()) << seconds;
    }
    watch(Json());  // nothing to be seen
    EXPECT_TRUE(waitFor([&] { return isBack(); }));
}

}  // namespace
