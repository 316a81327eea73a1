#pragma once

#include "events/pack_list.hpp"

// For each level reached.
class LevelRewardPanel : public PackList {
public:
    explicit LevelRewardPanel(Session& session);

private:
    void onOpened() override { fill(levelPacks); }
    void showTexts() override;
    Heading headingOf(const RewardRow& pack, int place) const override;
    void showContent(Node& row, const std::vector<Reward>& rewards) override;
    std::vector<Reward> flyingOf(std::vector<Reward> rewards) const override;
};

// For what was recharged during the festival.
class RechargeRewardPanel : public PackList {
public:
    explicit RechargeRewardPanel(Session& session);

private:
    void onOpened() override { fill(rechargePacks); }
    void showTexts() override;
    Heading headingOf(const RewardRow& pack, int place) const override;
};

// Packs that are sold once.
class ChildrensDayRewardPanel : public PackList {
public:
    explicit ChildrensDayRewardPanel(Session& session);

private:
    void onOpened() override { fill(valuePacks); }
    Heading headingOf(const RewardRow& pack, int place) const override;
};

// For being among the first in the world to reach a level.
class UpgradeRewardPanel : public PackList {
public:
    explicit UpgradeRewardPanel(Session& session);

    void setParams(int activity);

private:
    void onOpened() override;
    void showTexts() override;
    Heading headingOf(const RewardRow& pack, int place) const override;
    void onClaimed(const RewardRow& pack) override { ++gone[pack.type]; }

    int style = race60;
    std::map<int, int> gone;  // how many of each pack, by gift number
};
