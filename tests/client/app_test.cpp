#include "app/app.hpp"

#include <gmock/gmock.h>

#include "dialog/dialog_ask.hpp"
#include "shell/game_scene.hpp"
#include "support/test_engine.hpp"

TEST(App, BeginsAnewAfterASignOut) {
    TestEngine test(PROJECT_FOLDER);
    App app({});
    app.start();
    test.seconds(2.2);  // the first picture
    const auto session = [&]() -> Session& { return static_cast<GameScene&>(test.scene()).session; };
    Session* const first = &session();
    first->model.playerData.name = "青霜仙子";
    first->panels.popUIToRoot<DialogAsk>("End_1");
    int ticks = 0;
    engine().loop.schedule(
        0, [&](double) { ++ticks; }, *first);

    first->road->logout();  // from within its own callbacks
    EXPECT_NE(&session(), first);
    EXPECT_EQ(session().model.playerData.name, "");
    test.seconds(0.5);
    const int last = ticks;
    test.seconds(0.5);
    EXPECT_EQ(ticks, last);  // the first session is gone
}
