#pragma once

#include <string>
#include <vector>

#include "config/config_shop.hpp"

class Session;

// One thing that a player gets.
struct Reward {
    enum Kind { money, gold, exp, item, dress, pet, prestige, contribution };

    Kind kind = money;
    int count = 0;
    int id = 0;  // of an item, a dress or a kind of pet
    int grow = 0;
    int skill = 0;
};

// What a pack of the reward table holds for a player of that sex.
std::vector<Reward> rewardsOf(const RewardRow& pack, int sex);

std::string rewardIcon(const Reward& reward, const Session& session);
// "承星石x2", "3万银币".
std::string rewardText(const Reward& reward, const Session& session);
