#pragma once

#include "guild/party_base_ui.hpp"

struct TongGoodsRow;

// The guild's shop, for contribution and for the score of the guild war.
class PartyShop : public PartyBaseUI {
public:
    explicit PartyShop(Session& session);

private:
    enum Tab { forContribution = 1, forScore };

    void onOpened() override { showTab(forContribution); }
    void showTab(int number);
    void showBalance();
    void showRow(const TongGoodsRow& goods, Node& row);
    void buy(const TongGoodsRow& goods);
    void buyPet(const TongGoodsRow& goods);
    int priceOf(const TongGoodsRow& goods) const;
    int balance() const;

    const std::vector<Node*> tabs = widgets("tab", 2);
    ListView& list = widget<ListView>("list");
    std::vector<const TongGoodsRow*> shown;
    int selectedIndex = forContribution;
};
