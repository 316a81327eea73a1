#pragma once

#include <array>

#include "market/market_screen.hpp"

// The players' market: what others sell, the player's own stall, and who bought what.
class TradePanel : public MarketScreen {
public:
    explicit TradePanel(Session& session);

private:
    void turnTo(int number);

    const std::vector<Node*> tabs = widgets("tab", 3);
    std::array<std::shared_ptr<BaseUI>, 3> pages;  // each is made when it is first looked at
};
