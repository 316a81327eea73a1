#include <gmock/gmock.h>

#include "doors/guide.hpp"
#include "engine/ui/button.hpp"
#include "support/test_game.hpp"

TEST(GuideManager, CoversTheScreenOnlyWhileTheGuideRuns) {
    TestGame game;
    GuideManager& guide = game.session.guide;
    int taps = 0;
    Node& button = game.scene().add(make<Button>("ui/kit/back_0"));
    button.setPosition(300, 300);
    button.onClick([&] { ++taps; });

    guide.registGuideNode(button, NodeName::HOME_PET_BTN);
    guide.showFullMask();
    game.tap(button);
    EXPECT_EQ(taps, 1);
    EXPECT_FALSE(guide.guideNode(NodeName::HOME_PET_BTN));

    game.session.model.guide = {.inGuide = true, .curStep = 51};  // points at the pets
    guide.registGuideNode(button, NodeName::HOME_PET_BTN);
    EXPECT_EQ(guide.guideNode(NodeName::HOME_PET_BTN), &button);
    guide.showFullMask();
    guide.showFullMask();  // replaces the first
    game.tap(button);
    EXPECT_EQ(taps, 1);
    guide.doGuide();
    game.tap(button);
    EXPECT_EQ(taps, 2);

    guide.showFullMask();
    game.session.model.guide.inGuide = false;
    guide.removeMask();  // a leftover goes all the same
    game.tap(button);
    EXPECT_EQ(taps, 3);

    button.removeFromParent();
    game.frames(1);
    EXPECT_FALSE(guide.guideNode(NodeName::HOME_PET_BTN));
}

TEST(GuideManager, BeginsWhereThePlayerLeftOff) {
    Screens screens;
    screens.add<GameScene>(Doors::GuideScene);
    TestGame game(screens);
    const auto stepAfter = [&](int step) {
        game.session.model.playerData.step = step;
        game.session.guide.initGuideData();
        return game.session.guide.inGuide() ? game.session.guide.curStep() : -1;
    };
    EXPECT_EQ(stepAfter(3), 3);
    EXPECT_EQ(stepAfter(6), 10);
    EXPECT_EQ(stepAfter(13), 80);
    EXPECT_EQ(stepAfter(14), -1);
    game.session.model.playerData.playerId = "7";
    game.engine.keys.setInteger("guideStep", 4);
    EXPECT_EQ(stepAfter(3), 3);  // another player's
    game.engine.keys.setString("playerId", "7");
    EXPECT_EQ(stepAfter(3), 4);
}
