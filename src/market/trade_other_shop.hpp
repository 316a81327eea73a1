#pragma once

#include "data/player_rules.hpp"
#include "market/listing_view.hpp"
#include "market/market_screen.hpp"

// What another player sells, seen from his home.
class TradeOtherShop : public MarketScreen {
public:
    TradeOtherShop(Session& session, const std::shared_ptr<const OtherPlayer>& owner);

private:
    void show();

    std::vector<Listing> listings;
    ListView& list = widget<ListView>("ListView");
};
