#include "dialog/dialog_attire.hpp"

#include <nlohmann/json.hpp>

#include "config/config_item.hpp"
#include "config/config_shop.hpp"
#include "core/record_json.hpp"
#include "doors/role.hpp"
#include "reward/reward_tip.hpp"
#include "shell/figure.hpp"
#include "shell/labels.hpp"

// At first what the shop does.
struct DialogAttire::Trade {
    Cmd::Number command;
    // Pictures.
    const char* coin = "ui/ui_res/shangcheng_goumai_yuanbao";
    const char* button = "ui/ui_res/gongyong_anniuzi_goumai";
    // Texts: how long it is worn, for too light a purse, and for a deal. Silver and ingots have a panel that
    // tells where to get more of them.
    const char* time = "Attire_1";
    const char* tooLittle = nullptr;
    const char* done = "Buy_1";
    int lack = GameConst::LEACK_TYPE_GOLD;
    bool canTry = true;
};

const DialogAttire::Trade DialogAttire::shop{.command = Cmd::ADD_DRESS};
const DialogAttire::Trade DialogAttire::exchange{
    .command = Cmd::ACTIVE_RECHANGE,
    .coin = "ui/kit/icon_zongzi",
    .button = "ui/kit/w_swap",
    .time = "Exchange_3",
    .tooLittle = "Exchange_1",
    .done = "Exchange_2",
};

const DialogAttire::Trade DialogAttire::wardrobeGold{
    .command = Cmd::ADD_DRESS, .done = "Role_9", .canTry = false};
const DialogAttire::Trade DialogAttire::wardrobeMoney{.command = Cmd::ADD_DRESS,
                                                      .coin = "drop/yinbi",
                                                      .done = "Role_10",
                                                      .lack = GameConst::LEACK_TYPE_MONEY,
                                                      .canTry = false};

DialogAttire::DialogAttire(Session& session, const Trade& trade, const Offer& offer, Closed closed)
    : BaseDialog(session, "DialogBuyAttire"), trade(trade), offer(offer) {
    closeCallback = std::move(closed);
    widget<Label>("tx_sysj_x").setText(session.getText("Role_2"));
    widget<Label>("tx_xfsj_x").setText(session.getText(trade.time));
    widget<Image>("iv_gold").setPicture(trade.coin);
    widget<Image>("iv_word").setPicture(trade.button);
    widget<Label>("tx_gold").setText(std::to_string(offer.price));
    if (const ItemRow* row = session.tables.item.getVarById(offer.dress)) {
        widget<Label>("tx_name").setText(row->name);
        widget<Label>("tx_info").setText(row->description);
        widget<Label>("tx_hp").setText("+" + std::to_string(row->hp));
    }
    Node& figure = widget("iv_ic").add(
        make<Figure>(session, Figure::Look{.sex = session.model.playerData.sex, .dressId = offer.dress}));
    figure.setScale(1.08f);

    widget("btn_try").setVisible(trade.canTry);
    if (!trade.canTry) widget("btn_buy").setEdges({.bottom = 36, .centerX = 0});
    onClick("btn_try", [this] {
        close([this] { this->session.panels.showMainPanel(Doors::AvatarPanel, this->offer.dress); });
    });
    onClick("btn_buy", [this] { tradeNow(); });
    onClick("btn_close", [this] { close(); });
}

void DialogAttire::tradeNow() {
    if (offer.purse < offer.price)
        return close([this] {
            if (trade.tooLittle)
                session.tips.show(session.getText(trade.tooLittle));
            else
                session.panels.showLackPanel(trade.lack);
        });
    const auto done = [this](const Reply&) {
        close([this] {
            session.tips.show(session.getText(trade.done, offer.price));
            flyRewards(session, {{Reward::dress, 1, offer.dress}});
        });
    };
    sendMessage(trade.command, {{"itemId", offer.dress}, {"amount", 1}}, {.succ = done});
}

DialogBuyAttire::DialogBuyAttire(Session& session, int goods)
    : DialogAttire(session, shop, [&] {
          const GoodsRow* row = session.tables.goods.getVarById(goods);
          return row ? Offer{row->item_id, row->gold, session.model.playerData.gold} : Offer{};
      }()) {}

DialogExchangeAttire::DialogExchangeAttire(Session& session, int exchange, Closed closed)
    : DialogAttire(
          session, DialogAttire::exchange,
          [&] {
              const ExchangeRow* row = session.tables.exchange.getVarById(exchange);
              if (!row) return Offer{};
              return Offer{row->item_id, row->material.count,
                           session.model.bag.getItemCount(row->material.id)};
          }(),
          std::move(closed)) {}

// The server takes the shop's price for what the shop has.
static std::int64_t goldPrice(const Session& session, const ItemRow& row) {
    const GoodsRow* goods = session.tables.goods.getVarByCustom(&GoodsRow::item_id, row.id);
    return goods && goods->is_sell ? goods->gold : row.gold;
}

BuyDressPanel::BuyDressPanel(Session& session, const ItemRow& row, Closed closed)
    : DialogAttire(session, row.gold > 0 ? wardrobeGold : wardrobeMoney,
                   row.gold > 0 ? Offer{row.id, goldPrice(session, row), session.model.playerData.gold}
                                : Offer{row.id, row.money, session.model.playerData.money},
                   std::move(closed)) {}
