#pragma once

#include "data/trade_rules.hpp"

// Something on the market, and the goods themselves, which have left the seller. Once they are sold, only
// their money waits here.
struct Sale {
    Listing listing;
    Goods goods;

    static void fields(auto&& field) {
        field("listing", &Sale::listing);
        field("goods", &Sale::goods);
    }
};
