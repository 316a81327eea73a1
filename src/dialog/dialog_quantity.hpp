#pragma once

#include <limits>
#include <optional>

#include "data/shop_rules.hpp"
#include "shell/base_dialog.hpp"
#include "shell/quantity.hpp"

// How many of one thing, and what that comes to: one window for everything that is bought, exchanged or sold
// in numbers. Those below it say what they deal in.
class DialogQuantity : public BaseDialog {
protected:
    using Closed = std::function<void()>;  // runs whenever the dialog has closed

    // How one deals here: what the window says, what is asked of the server, and what is said afterwards.
    struct Trade;
    struct Deal {
        int id = 0;          // what the request calls it
        int item = 0;        // its kind; 1 is silver in packs of ten thousand
        std::string name{};  // none: that of the item
        std::int64_t price = 0;
        std::int64_t purse = std::numeric_limits<std::int64_t>::max();  // what the player can spend
        int most = ShopRules::mostAtOnce;
    };

    DialogQuantity(Session& session, const Trade& trade, const Deal& deal, Closed closed = {});

    static const Trade shop, exchange, guildShop, scoreShop, sale;

private:
    void onEnter() override;
    void showTotal(int number);
    void tradeNow();

    const Trade& trade;
    const Deal deal;
    Label& countLabel = widget<Label>("tx_buy_num");
    Label& totalLabel = widget<Label>("tx_buy_gold");
    std::optional<Quantity> quantity;
};

// Goods of the shop, for ingots.
class DialogBuyItem : public DialogQuantity {
public:
    DialogBuyItem(Session& session, int goods, Closed closed);
};

// A prize of the exchange event, for what was collected there.
class DialogExchangeItem : public DialogQuantity {
public:
    DialogExchangeItem(Session& session, int exchange, Closed closed);
};

// Goods of the guild's shop: on its first tab for contribution, on the second for the score of the guild war.
class DialogPartyItem : public DialogQuantity {
public:
    DialogPartyItem(Session& session, int goods, int tab, Closed closed);
};

// A stack of the bag, or a part of it, for silver.
class DialogSellItem : public DialogQuantity {
public:
    DialogSellItem(Session& session, int stack);
};
