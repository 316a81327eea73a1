#include "config/config_shop.hpp"

std::vector<const RewardRow*> ConfigReward::getRewardsByStyle(int style) const {
    return every([&](const RewardRow& row) { return row.style == style; });
}
