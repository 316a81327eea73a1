#pragma once

#include "data/model.hpp"

// Whether the activity centre holds something that the player can claim now.
namespace ActivityRewardUtils {

// In one activity: an id of ConfigActive.
bool checkCanGetById(const Model& model, int id);
// In any of them: the mark on the home's award button. The gifts for rating the game don't count where its
// store forbids them.
bool checkActivityCanGet(const Model& model, bool ratingCounts);

}  // namespace ActivityRewardUtils
