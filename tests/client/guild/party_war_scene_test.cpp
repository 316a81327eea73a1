#include "guild/war/party_war_scene.hpp"

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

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

// Every duel begins with a roar. Here it is also over after one turn, with everybody on his feet.
TEST_F(WarSceneTest, NothingOfADuelIsLeftWhenTheNextOneBegins) {
    Json report = sampleWarReport(3);
    Json& rounds = report["fightBoutList"];
    const auto isSameDuel = [](const Json& one, const Json& next) {
        return one["selfStateList"] == next["selfStateList"] &&
               one["otherStateList"] == next["otherStateList"];
    };
    rounds.erase(std::unique(rounds.begin(), rounds.end(), isSameDuel), rounds.end());
    watch(report);

    const auto roars = [&] { return std::ranges::count(shownTexts(game.scene()), "嗜血咆哮") > 0; };
    std::multiset<std::string> first;
    size_t duels = 0;
    while (waitFor([&] { return roars() || isBack(); }) && !isBack()) {
        if (duels++ == 0) first = shownPictures(game.scene());
        EXPECT_THAT(newPictures(game.scene(), first), testing::IsEmpty()) << "is left of the last duel";
        waitFor([&] { return !roars(); });
    }
    EXPECT_EQ(duels, rounds.size());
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
