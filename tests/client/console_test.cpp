#include "app/console.hpp"

#include <gmock/gmock.h>
#include <unistd.h>

#include "server/by_hand.hpp"
#include "server/game_server.hpp"
#include "support/whole_game.hpp"

// A developer types into the terminal of the whole game before the player is in it.
TEST(Console, OpensScreensAndChangesThePlayerInHisOwnWorld) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const int terminal = dup(STDIN_FILENO);
    dup2(ends[0], STDIN_FILENO);
    const std::string_view typed = "level 30\nitem 10021 7\nopen FamUI\n";
    ASSERT_EQ(write(ends[1], typed.data(), typed.size()), ssize_t(typed.size()));

    WholeGame game({.debug = true});
    const Console console([&](const std::string& playerId, const std::string& words) {
        std::string problem;
        game.server.game().change(
            [&](World& world) { problem = changeByHand(world.player(playerId), world, words); });
        return problem;
    });
    game.tap("btn_close");
    game.tap("entryBtn");
    game.tap("loginBtn");
    game.tap("createBtn");
    game.waitForWidget("btn_back");

    EXPECT_TRUE(game.session().panels.getPanel(GameConst::FAM_TAG));
    const Model& model = game.session().model;
    game.waitFor([&] { return model.playerData.level == 30 && model.bag.getItemCount(10021) == 7; });
    dup2(terminal, STDIN_FILENO);
    for (const int file : {terminal, ends[0], ends[1]}) close(file);
}
