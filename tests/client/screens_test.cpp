#include <gmock/gmock.h>

#include "app/screens.hpp"
#include "shell/base_ui.hpp"
#include "support/test_game.hpp"

// Every screen of the game: its layout loads, each widget is there, it opens for somebody who owns nothing,
// is drawn again after news, and closes.
TEST(Screens, OpenRedrawAndClose) {
    std::vector<std::string> faults;
    Log::redirect([&](std::string_view line) { faults.emplace_back(line); });
    for (const Screens::Opener& opener : allScreens().all()) {
        for (const int height : {960, 1400}) {
            TestGame game(allScreens(), height);
            const std::shared_ptr<BaseUI> screen = opener.open(game.session);
            game.scene().add(screen);
            game.seconds(0.5);
            game.session.model.merge(parseJson(R"({"playerJMsg": {"level": 30}})"));
            game.seconds(0.5);
            screen->close();
            game.seconds(1);
            EXPECT_FALSE(screen->isOnStage()) << opener.name;
        }
    }
    Log::redirect({});
    EXPECT_THAT(faults, testing::IsEmpty());
}
