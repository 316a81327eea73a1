#pragma once

#include "shell/base_dialog.hpp"

// A dress that is for sale, on the player who would wear it. It can be tried on in the wardrobe first.
class DialogAttire : public BaseDialog {
protected:
    using Closed = std::function<void()>;  // runs whenever the dialog has closed

    struct Trade;
    struct Offer {
        int dress = 0;
        std::int64_t price = 0;
        std::int64_t purse = 0;  // what the player can spend
    };

    DialogAttire(Session& session, const Trade& trade, const Offer& offer, Closed closed = {});

    static const Trade shop, exchange, wardrobeGold, wardrobeMoney;

private:
    void tradeNow();

    const Trade& trade;
    const Offer offer;
};

// Of the shop, for ingots.
class DialogBuyAttire : public DialogAttire {
public:
    DialogBuyAttire(Session& session, int goods);
};

// Of the wardrobe, where it was tried on: for ingots or silver.
class BuyDressPanel : public DialogAttire {
public:
    BuyDressPanel(Session& session, const ItemRow& row, Closed closed);
};

// Of the exchange event, for what was collected there.
class DialogExchangeAttire : public DialogAttire {
public:
    DialogExchangeAttire(Session& session, int exchange, Closed closed);
};
