#include "dialog/dialog_quantity.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "config/config_guild.hpp"
#include "config/config_item.hpp"
#include "config/config_shop.hpp"
#include "doors/bag.hpp"
#include "reward/reward_tip.hpp"
#include "shell/anim_utils.hpp"
#include "shell/cells.hpp"

// At first what the shop does.
struct DialogQuantity::Trade {
    Cmd::Number command;
    const char* idField = "itemId";
    // Pictures: the title, the captions of number and total, the coin, and the word on the button.
    const char* title = "ui/kit/t_buy";
    const char* count = "ui/kit/c_buy";
    const char* total = "ui/kit/c_pay";
    const char* coin = "ui/ui_res/shangcheng_goumai_yuanbao";
    const char* button = "ui/ui_res/gongyong_anniuzi_goumai";
    // Texts: for none at all, for too light a purse, and for a deal. Ingots have a panel that tells where to
    // get more of them.
    const char* none = "Buy_2";
    const char* tooLittle = nullptr;
    const char* done = "Buy_3";
    // What the reply leaves to the client.
    void (*settle)(Session& session, int id, int number, const Json& answer) = nullptr;
};

const DialogQuantity::Trade DialogQuantity::shop{.command = Cmd::BUY_ITEM};

const DialogQuantity::Trade DialogQuantity::exchange{
    .command = Cmd::ACTIVE_RECHANGE,
    .title = "ui/kit/t_swap",
    .count = "ui/kit/c_swap",
    .total = "ui/kit/c_zongzi",
    .coin = "ui/kit/icon_zongzi",
    .button = "ui/kit/w_swap",
    .tooLittle = "Exchange_1",
    .done = "Exchange_2",
};

const DialogQuantity::Trade DialogQuantity::guildShop{
    .command = Cmd::TONG_GOODS,
    .total = "ui/ui_res/menpai_shangdian_xhgongxian_zi_img",
    .coin = "ui/ui_res/menpai_jx_gongxian_icon_img",
    .tooLittle = "party_gongxian",
    .settle =
        [](Session& session, int, int, const Json& answer) {
            if (auto& member = session.model.playerData.partyData)
                member->useContri -= readInt(answer, "contri");
        },
};

const DialogQuantity::Trade DialogQuantity::scoreShop{
    .command = Cmd::TONG_GOODS_SCORE,
    .total = "ui/ui_res/menpaizhan_xhjf_zi",
    .coin = "ui/ui_res/menpai_jifen_icon_img",
    .tooLittle = "party_jifen",
};

const DialogQuantity::Trade DialogQuantity::sale{
    .command = Cmd::SELL_ITEM,
    .idField = "id",
    .title = "ui/kit/t_sell",
    .count = "ui/kit/c_sell",
    .total = "ui/kit/c_get",
    .coin = "ui/ui_res/bag_chushoujinbitubiao_img",
    .button = "ui/kit/w_sell",
    .none = "Sell_1",
    .done = "Sell_2",
    .settle =
        [](Session& session, int id, int number, const Json&) {
            session.model.bag.lowerItem(id, number);
            session.model.eventManager.call(Hub::updateBag);
        },
};

DialogQuantity::DialogQuantity(Session& session, const Trade& trade, const Deal& deal, Closed closed)
    : BaseDialog(session, "DialogBuyItem"), trade(trade), deal(deal) {
    closeCallback = std::move(closed);
    const auto picture = [this](const char* name, const char* path) { widget<Image>(name).setPicture(path); };
    picture("iv_title", trade.title);
    picture("iv_count", trade.count);
    picture("iv_buy_gold", trade.total);
    picture("iv_gold", trade.coin);
    picture("iv_word", trade.button);

    const bool packs = deal.item == ShopRules::silver;
    const ItemRow* row = session.tables.item.getVarById(deal.item);
    showItem(session, window, deal.item);
    if (packs) picture("icon", "prop/yinbilibao1.png");
    widget<Label>("tx_name").setText(deal.name.empty() && row ? row->name : deal.name);
    widget<Label>("tx_info").setText(row ? row->description : "");
    widget<Label>("tx_num_x").setText(session.getText(packs ? "Buy_4" : "Item_2"));
    widget<Label>("tx_num").setText(packs ? std::to_string(session.model.playerData.moneyNum) + "万"
                                          : std::to_string(session.model.bag.getItemCount(deal.item)));

    quantity.emplace(window, packs ? ShopRules::silverPacksADay : deal.most,
                     [this](int number) { showTotal(number); });
    onClick("btn_buy", [this] { tradeNow(); });
    onClick("btn_close", [this] { close(); });
}

void DialogQuantity::onEnter() {
    BaseDialog::onEnter();
    AnimUtils::land(widget("slot"));
}

void DialogQuantity::showTotal(int number) {
    const std::int64_t total = deal.price * number;
    const std::string count = std::to_string(number) + (deal.item == ShopRules::silver ? "万" : "");
    if (count != countLabel.text()) AnimUtils::hop(countLabel);
    countLabel.setText(count);
    totalLabel.setText(std::to_string(total));
    totalLabel.setTextColor(total > deal.purse ? Color{184, 80, 44} : Color{43, 106, 92});
}

void DialogQuantity::tradeNow() {
    const int number = quantity->number();
    if (number < 1) return session.tips.show(session.getText(trade.none));
    if (deal.price * number > deal.purse)
        return close([this] {
            if (trade.tooLittle)
                session.tips.show(session.getText(trade.tooLittle));
            else
                session.panels.showLackPanel(GameConst::LEACK_TYPE_GOLD);
        });
    const auto done = [this, number](const Reply& reply) {
        if (trade.settle) trade.settle(session, deal.id, number, reply.message);
        close([this, number] {
            session.tips.show(session.getText(trade.done));
            flyRewards(session, {&trade == &sale ? Reward{Reward::money, int(deal.price * number)}
                                 : deal.item == ShopRules::silver
                                     ? Reward{Reward::money, number * ShopRules::silverPack}
                                     : Reward{Reward::item, number, deal.item}});
        });
    };
    sendMessage(trade.command, {{trade.idField, deal.id}, {"amount", number}}, {.succ = done});
}

DialogBuyItem::DialogBuyItem(Session& session, int goods, Closed closed)
    : DialogQuantity(
          session, shop,
          [&] {
              const GoodsRow* row = session.tables.goods.getVarById(goods);
              if (!row) return Deal{};
              return Deal{.id = row->item_id,
                          .item = row->item_id,
                          .name = row->name,
                          .price = row->gold,
                          .purse = session.model.playerData.gold};
          }(),
          std::move(closed)) {}

DialogExchangeItem::DialogExchangeItem(Session& session, int exchange, Closed closed)
    : DialogQuantity(
          session, DialogQuantity::exchange,
          [&] {
              const ExchangeRow* row = session.tables.exchange.getVarById(exchange);
              if (!row) return Deal{};
              return Deal{.id = row->item_id,
                          .item = row->item_id,
                          .price = row->material.count,
                          .purse = session.model.bag.getItemCount(row->material.id)};
          }(),
          std::move(closed)) {}

DialogPartyItem::DialogPartyItem(Session& session, int goods, int tab, Closed closed)
    : DialogQuantity(
          session, tab == 2 ? scoreShop : guildShop,
          [&] {
              const TongGoodsRow* row = session.tables.tongGoods.getVarById(goods);
              if (!row) return Deal{};
              const PlayerData& player = session.model.playerData;
              return Deal{.id = row->id,
                          .item = row->item_id,
                          .name = row->name,
                          .price = tab == 2 ? row->score : row->contri,
                          .purse = tab == 2 ? player.jf : getMyPartyGongxian(player)};
          }(),
          std::move(closed)) {}

DialogSellItem::DialogSellItem(Session& session, int stack)
    : DialogQuantity(session, sale, [&] {
          const Item* item = session.model.bag.getItemById(stack);
          if (!item) return Deal{.most = 0};
          return Deal{.id = item->id, .item = item->tid, .price = item->row->money, .most = item->amt};
      }()) {}
