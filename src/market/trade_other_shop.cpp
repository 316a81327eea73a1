#include "market/trade_other_shop.hpp"

#include "shell/labels.hpp"
#include "shell/rows.hpp"
#include "shell/scroll_bar.hpp"

TradeOtherShop::TradeOtherShop(Session& session, const std::shared_ptr<const OtherPlayer>& owner,
                               std::function<void()> soldOut)
    : MarketScreen(session, "TradeOtherShop"), soldOut(std::move(soldOut)) {
    if (owner) {
        setNameBySex(widget<Label>("nameTxt"), owner->name, owner->sex);
        listings = knownListings(getValidTrads(owner->trades, session.model.now()), session.tables);
    }
    Armature& cat = widget("stall").add(session.armatures.create(GameConst::CAT_SHOP_ANIMATION));
    cat.play("Animation1");
    followWithBar(list);
    onRowTap(list, [this](int index) {
        const auto bought = [this](const Listing& gone) {
            std::erase_if(listings, [&](const Listing& listing) { return listing.id == gone.id; });
            show();
        };
        openListing(this->session, listings[size_t(index)], bought, *this);
    });
    show();
}

void TradeOtherShop::show() {
    const int count = int(listings.size());
    widget<Label>("numTxt").setText(session.getText("trade_shop_count", count));
    widget("full_img").setVisible(count >= TradeRules::places);
    fillRows(list, count,
             [this](int index, Node& row) { showListing(session, row, listings[size_t(index)]); });
    if (listings.empty() && soldOut) soldOut();
}
