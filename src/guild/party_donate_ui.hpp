#pragma once

#include <map>
#include <optional>
#include "guild/party_base_ui.hpp"

#include "config/table.hpp"
#include "data/party_rules.hpp"
#include "shell/quantity.hpp"

// What a gift is chosen from. When it has changed the choice begins anew: the answer to a gift may have got
// lost, and nobody is to give it twice.
struct Means {
    explicit Means(const Session& session);
    bool operator==(const Means&) const = default;

    std::int64_t silver;
    int givenToday;
    std::map<int, int> stacks;  // in the bag
};

// Silver and things for the guild, and what they bring.
class PartyDonateUI : public PartyDialog {
public:
    static constexpr size_t mostKinds = 5;

    explicit PartyDonateUI(Session& session, std::function<void()> donated = {});

private:
    void onNews() override;
    void restart();
    void look();
    void showItems();
    void showRewards();
    void addAll();
    void donate();
    std::int64_t silver() const { return std::int64_t(units) * Donation::silverUnit; }

    Means means{session};
    std::vector<ItemCount> items;  // by their kind
    int units = 0;                 // of silver
    std::optional<Quantity> quantity;
    const std::function<void()> donated;
};

// Chooses the things, some of each.
class PartyDonateItemUI : public PartyDialog {
public:
    // Beside so much silver.
    PartyDonateItemUI(Session& session, std::vector<ItemCount> items, std::int64_t silver,
                      const std::function<void(std::vector<ItemCount>)>& done);

private:
    void onNews() override {
        if (Means(session) != means) close();
    }
    void showRow(int index, Node& row);
    // False when there are too many kinds.
    bool setCount(int kind, int count);
    int usefulCount(const ItemCount& gift) const;
    void showRewards();

    const Means means{session};
    std::vector<ItemCount> items;
    const std::int64_t silver;
    std::vector<ItemCount> owned;
    bool knowsLimit = false;
    std::vector<std::unique_ptr<Quantity>> quantities;  // of the rows
    ListView& list = widget<ListView>("list");
};
