#pragma once

#include "server/world.hpp"

// What commands and residents do on the players' market, `World::market`. Whatever lies there belongs to
// nobody else meanwhile. Each seller's record repeats what he has there by itself.

// What a seller asks for his goods.
struct Terms {
    int currency = 0;
    std::int64_t price = 0;
    std::string buyer;  // the id of the only one who may buy; empty: anybody
};

// Takes what has just left the seller.
Listing& putOnMarket(World& world, Player& seller, const Goods& goods, const Terms& terms);
// The buyer has paid and has got the goods: the seller gets word, and his money waits for him.
void endSale(World& world, const Player& buyer, std::int64_t id);

// ---- Residents, so that there is always something to buy, and somebody who buys

// Clears away what nobody wanted, and lays out something new.
void keepStall(World& world, Player& resident);
// Buys something that a player offers at a fair price, at an hour that may have passed meanwhile.
void lookForBargains(World& world, const Player& resident, Seconds hour);
