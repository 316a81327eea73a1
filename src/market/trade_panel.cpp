#include "market/trade_panel.hpp"

#include "dialog/dialog_help.hpp"
#include "market/trade_market.hpp"
#include "market/trade_record.hpp"
#include "market/trade_sale.hpp"

TradePanel::TradePanel(Session& session) : MarketScreen(session, "TradePanel") {
    initTab(tabs, 1, [this](int number) { turnTo(number); });
    onClick("btn_help", [this] { open<DialogHelp>("Help_trade"); });
    turnTo(1);
}

template <class Page>
static std::shared_ptr<BaseUI> makePage(Session& session) {
    return make<Page>(session);
}

void TradePanel::turnTo(int number) {
    static constexpr decltype(&makePage<TradeMarket>) makers[] = {makePage<TradeMarket>, makePage<TradeSale>,
                                                                  makePage<TradeRecord>};
    std::shared_ptr<BaseUI>& page = pages[size_t(number - 1)];
    if (!page) page = makers[number - 1](session);
    Node& place = widget("pages");
    place.removeAllChildren();
    place.add(page).setEdges({.left = 0, .right = 0, .top = 0, .bottom = 0});
}
