#pragma once

#include "data/model.hpp"

struct RewardRow;

// Groups of packs that an activity hands out, each pack once. The activity has the same number as its `type`.
enum PackStyle {
    vipPacks = 4,
    levelPacks = 9,
    secondDayDress = 10,
    rechargePacks = 11,
    valuePacks = 14,
    race60 = 16,
    race80 = 17,
    race90 = 18,
};

// Whether the activity centre holds something that the player can claim now.
namespace ActivityRewardUtils {

// The player is what the pack asks for; he may have taken it before.
bool isPackOpen(const RewardRow& pack, const PlayerData& player, Seconds now);

// In one activity: an id of ConfigActive.
bool checkCanGetById(const Model& model, int id);
// Whether it is about paying, and out of place where nothing can be paid for.
bool isForPayers(int id);
// For a VIP level that the player has reached.
bool hasVipGift(const Model& model);
// In any of them: the mark on the home's award button. The gifts for rating the game don't count where its
// store forbids them.
bool checkActivityCanGet(const Model& model, bool ratingCounts);

}  // namespace ActivityRewardUtils
