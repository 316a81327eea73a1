#pragma once

#include "data/player_rules.hpp"
#include "market/listing_view.hpp"
#include "market/market_screen.hpp"

// What another player sells, seen from his home.
class TradeOtherShop : public MarketScreen {
public:
    TradeOtherShop(Session& session, const std::shared_ptr<const OtherPlayer>& owner,
                   std::function<void()> soldOut);

private:
    void show();

    const std::function<void()> soldOut;
    std::vector<Listing> listings;
    ListView& list = widget<ListView>("ListView");
};
