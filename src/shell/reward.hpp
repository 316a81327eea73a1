#pragma once

#include <string>
#include <vector>

#include "core/json.hpp"

class Session;
struct JjcRow;
struct PlayerData;
struct RewardRow;
struct Task;

// One thing that a player gets.
struct Reward {
    enum Kind { money, gold, exp, item, dress, pet, prestige, contribution, score, charm };

    Kind kind = money;
    int count = 0;
    int id = 0;  // of an item, a dress or a kind of pet
    int grow = 0;
    int skill = 0;
};

// Of an item or a Coin.
Reward rewardOf(int itemId, int count);
// What a pack of the reward table holds for a player of that sex.
std::vector<Reward> rewardsOf(const RewardRow& pack, int sex);
// The same for the pack with that gift number, as the present player gets it.
std::vector<Reward> rewardsOfGift(int gift, const Session& session);
// What a step of the arena's awards brings a player.
std::vector<Reward> rewardsOf(const JjcRow& award, const PlayerData& player);
// What a task brings, and how the player grows by it: experience, or contribution to his guild.
Reward rewardOf(const Task& task, const Session& session);
Reward growthOf(const Task& task, const Session& session);
// So much experience, as far as the player can take it in.
Reward experienceOf(std::int64_t exp, const Session& session);
// What a command has brought: ingots, silver, a pet, score and experience, then the things of `drop` and
// `items`.
std::vector<Reward> readRewards(const Json& message);

std::string rewardIcon(const Reward& reward, const Session& session);
// The thing as it lies around, without a slot.
std::string looseIcon(const Reward& reward, const Session& session);
// "承星石x2", "3万银币".
std::string rewardText(const Reward& reward, const Session& session);
// The same with silver in full, for questions and for what they have brought: "16000银币".
std::string exactText(const Reward& reward, const Session& session);
