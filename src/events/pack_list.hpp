#pragma once

#include "config/config_shop.hpp"
#include "data/activity_reward_utils.hpp"
#include "events/fair_panel.hpp"
#include "net/cmd/rewards.hpp"
#include "shell/reward.hpp"

// The packs of one activity, each to be taken once. Each activity is a class that tells what is special.
class PackList : public FairPanel {
protected:
    // What a row tells besides what is in the pack.
    struct Heading {
        std::string picture = {};  // of ui/ui_res, in place of words
        std::string words = {};
        std::string terms = {};  // a picture
        int price = 0;
        std::optional<int> left = {};  // packs of the whole world
    };

    // The title is a picture of ui/kit.
    PackList(Session& session, const std::string& title, Cmd::Number claimCommand = Cmd::ACTIVE_REWARD);

    void fill(int style);
    void setTexts(const std::string& tip, const std::string& summary);
    virtual Heading headingOf(const RewardRow& pack, int place) const = 0;
    virtual void onClaimed(const RewardRow&) {}
    // Fills the slots of a row.
    virtual void showContent(Node& row, const std::vector<Reward>& rewards);
    // What of a claimed pack flies into the bag.
    virtual std::vector<Reward> flyingOf(std::vector<Reward> rewards) const { return rewards; }
    virtual void showTexts() {}
    void onNews() override {
        showTexts();
        showRows();
    }

private:
    void showRows();
    void showRow(int index, Node& row);
    void showHeading(Node& row, const Heading& heading);
    void claim(int index);
    bool isTaken(const RewardRow& pack) const { return session.model.playerData.isGetGift(pack.type); }
    bool canTake(const RewardRow& pack) const;

    const Cmd::Number claimCommand;
    ListView& list = widget<ListView>("listView");
    std::vector<const RewardRow*> packs;
};
