// What the game gives for this and that.

#include "config/config_shop.hpp"
#include "server/commands.hpp"

namespace {

constexpr int silverForSharing = 10000;
constexpr int lastLoginDay = 14;

// The award for signing in, one a day: the packs 1 to 14.
Json claimLoginDay(Player& self, World& world) {
    PlayerData& data = self.data;
    refuseIf(data.dayTime > 0 && dateNumber(data.dayTime) == dateNumber(world.now()),
             ErrorCode::REWARD_DAY_HAS_GET);
    const RewardRow* pack = world.tables.reward.getVarByType(data.day);
    refuseIf(data.day < 1 || data.day > lastLoginDay || !pack, ErrorCode::REWARD_NO);
    self.givePack(*pack);
    data.dayTime = world.now();
    return {{"dressItems", writeRecord(data)["dressItems"]}};
}

}  // namespace

void rewardCommands(Commands& commands) {
    commands.on(Cmd::REWARD_OPEN, {"type"}, [](Player& self, World& world, int type) {
        refuseIf(type != 0, ErrorCode::REWARD_NO);
        return claimLoginDay(self, world);
    });
    // Once in a player's life.
    commands.on(Cmd::SHARE_REWARD, [](Player& self, World&) {
        refuseIf(self.data.share, ErrorCode::REWARD_NO);
        self.data.share = 1;
        self.give(1, silverForSharing);
        return Json{{"money", silverForSharing}};
    });
}
