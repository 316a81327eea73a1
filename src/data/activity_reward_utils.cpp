#include "data/activity_reward_utils.hpp"

#include <algorithm>

#include "config/config_activity.hpp"
#include "config/config_shop.hpp"
#include "data/player_rules.hpp"

namespace {

// Groups of packs, and single ones.
enum Style { levelPacks = 9, rechargePacks = 11, eventPacks = 14 };
enum Gift { firstRecharge = 15, secondDayDress = 401 };
constexpr int ratingGifts = 3;

enum Activity {
    levels = 1,
    dress = 2,
    card = 3,
    sevenDays = 4,
    firstPay = 5,
    rating = 6,
    exchange = 8,
    recharge = 9,
    packs = 11
};

// The festival's token, and how many make the exchange worth a look.
constexpr int token = 10309, enoughTokens = 100;

bool isOpen(const Model& model, int activity) {
    const ActiveRow* row = model.tables.active.getVarById(activity);
    return row && TimeUtils::isTimeIn(row->start_time, row->end_time, model.now());
}

// A pack of that group which the player may take and has not.
template <class Allowed>
bool hasPack(const Model& model, Style style, Allowed allowed) {
    const auto& all = model.tables.reward.all();
    return std::any_of(all.begin(), all.end(), [&](const RewardRow* row) {
        return row->style == style && allowed(*row) && !model.playerData.isGetGift(row->type);
    });
}

bool hasRatingGift(const Model& model) {
    for (int gift = GameConst::commentGift; gift < GameConst::commentGift + ratingGifts; ++gift)
        if (isRatingGiftOpen(gift, model.scoreGift) && !model.playerData.isGetGift(gift)) return true;
    return false;
}

}  // namespace

bool ActivityRewardUtils::checkCanGetById(const Model& model, int id) {
    const PlayerData& player = model.playerData;
    switch (id) {
    case levels:
        return hasPack(model, levelPacks, [&](const RewardRow& row) { return row.level <= player.level; });
    case dress:
        return !model.clock.isToday(player.createTime) && isOpen(model, dress) &&
               !player.isGetGift(secondDayDress);
    case card: return player.week > 0 && !model.clock.isToday(player.wcard);
    case sevenDays: return model.haveAward7();
    case firstPay: return player.payGold > 0 && !player.isGetGift(firstRecharge);
    case rating: return hasRatingGift(model);
    case exchange: return model.bag.getItemCount(token) >= enoughTokens;
    case recharge:
        return hasPack(model, rechargePacks,
                       [&](const RewardRow& row) { return row.lim <= player.goldValue; });
    case packs:
        return hasPack(model, eventPacks,
                       [&](const RewardRow& row) { return row.vip <= player.vlv && row.lim <= player.gold; });
    default: return false;
    }
}

bool ActivityRewardUtils::checkActivityCanGet(const Model& model, bool ratingCounts) {
    for (const Activity activity : {levels, dress, card, sevenDays, firstPay, recharge})
        if (checkCanGetById(model, activity)) return true;
    for (const Activity festival : {exchange, packs})
        if (isOpen(model, festival) && checkCanGetById(model, festival)) return true;
    return ratingCounts && checkCanGetById(model, rating);
}
