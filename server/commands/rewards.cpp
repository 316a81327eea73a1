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

// The gifts that players take for what they are: one for each VIP level, once, and the week card's, once a
// day.
void claimPack(Player& self, World& world, int type) {
    enum Style { vipLevel = 4, weekCard = 5 };
    PlayerData& data = self.data;
    const RewardRow* pack = world.tables.reward.getVarByType(type);
    refuseIf(!pack, ErrorCode::REWARD_NO);
    switch (pack->style) {
    case vipLevel:
        refuseIf(data.vlv < pack->vip, ErrorCode::REWARD_VIPLEVEL_NO);
        refuseIf(data.isGetGift(type), ErrorCode::REWARD_NO);
        data.gbs.push_back(type);
        break;
    case weekCard:
        refuseIf(data.week <= 0, ErrorCode::REWARD_WEEK_NO);
        refuseIf(dateNumber(data.wcard) == dateNumber(world.now()), ErrorCode::REWARD_DAY_HAS_GET);
        --data.week;
        data.wcard = world.now();
        break;
    default: refuseIf(true, ErrorCode::REWARD_NO);
    }
    self.givePack(*pack);
}

}  // namespace

void rewardCommands(Commands& commands) {
    commands.on(Cmd::REWARD_OPEN, {"type"}, [](Player& self, World& world, int type) -> Json {
        if (type == 0) return claimLoginDay(self, world);
        claimPack(self, world, type);
        return Json::object();
    });
    // Once in a player's life.
    commands.on(Cmd::SHARE_REWARD, [](Player& self, World&) {
        refuseIf(self.data.share, ErrorCode::REWARD_NO);
        self.data.share = 1;
        self.give(1, silverForSharing);
        return Json{{"money", silverForSharing}};
    });
}
