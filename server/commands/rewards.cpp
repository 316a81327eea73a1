// What the game gives for this and that.

#include "server/commands.hpp"

constexpr int silverForSharing = 10000;

void rewardCommands(Commands& commands) {
    // Once in a player's life.
    commands.on(Cmd::SHARE_REWARD, [](Player& self, World&) {
        refuseIf(self.data.share, ErrorCode::REWARD_NO);
        self.data.share = 1;
        self.give(1, silverForSharing);
        return Json{{"money", silverForSharing}};
    });
}
