#include <gmock/gmock.h>

#include "app/screens.hpp"
#include "doors/reward.hpp"
#include "shell/base_ui.hpp"
#include "support/expected_log.hpp"
#include "support/test_game.hpp"

namespace {

// What screens are opened with that need more than nothing.
class Samples {
public:
    Samples() { add(Doors::LackPanel, GameConst::LEACK_TYPE_GOLD, {}); }

    EventArgs of(const std::string& screen) const {
        const auto found = all.find(screen);
        return found == all.end() ? EventArgs() : found->second;
    }

private:
    template <class... Args>
    void add(const Door<Args...>& door, std::type_identity_t<Args>... args) {
        all[std::string(door.name)] = EventArgs::of(std::move(args)...);
    }
    template <class... Args, class... Given>
    void add(const PanelDoor<Args...>& door, Given&&... given) {
        all[std::to_string(door.tag)] = door.args(std::forward<Given>(given)...);
    }

    std::map<std::string, EventArgs> all;
};

}  // namespace

// Every screen of the game: its layout loads, each widget is there, it opens for somebody who owns nothing,
// is drawn again after news, and closes.
TEST(Screens, OpenRedrawAndClose) {
    const Samples samples;
    const ExpectedLog log;
    for (const Screens::Opener& opener : allScreens().all()) {
        for (const int height : {960, 1400}) {
            TestGame game(allScreens(), height);
            const std::shared_ptr<BaseUI> screen = opener.open(game.session, samples.of(opener.name));
            game.scene().add(screen);
            game.seconds(0.5);
            game.session.model.merge(parseJson(R"({"playerJMsg": {"level": 30}})"), {.again = true});
            game.seconds(0.5);
            screen->close();
            game.seconds(1);
            EXPECT_FALSE(screen->isOnStage()) << opener.name;
        }
    }
    EXPECT_THAT(log.lines, testing::IsEmpty());
}
