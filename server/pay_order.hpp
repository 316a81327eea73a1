#pragma once

#include "core/json.hpp"

class World;

// What a player is buying for money. The next order takes its place.
struct PayOrder {
    int id = 0;
    int pack = 0;  // of ConfigPay
    int paid = 0;  // 1: it has been credited

    static void fields(auto&& field) {
        field("id", &PayOrder::id);
        field("pack", &PayOrder::pack);
        field("paid", &PayOrder::paid);
    }
};

// The payment service tells that an order is paid: the JSON that it was given. Told again, it does no harm;
// an unknown one is refused.
void settleOrder(World& world, const Json& order);
