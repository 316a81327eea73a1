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

static constexpr int silver = 1;  // as an item: a pack of it
static constexpr int silverPack = 10'000;
static constexpr int mostPacks = 50;

struct DialogQuantity::Trade {
    Cmd::Number command;
    const char* idField;
    // Pictures: the title, the captions of number and total, the coin, and the word on the button.
    const char *title, *count, *total, *coin, *button;
    // Texts: for none at all, for too light a purse, and for a deal. Ingots have a panel that tells where to
    // get more of them.
    const char *none, *tooLittle, *done;
    // What the reply leaves to the client.
    void (*settle)(Session& session, int id, int number, const Json& answer) = nullptr;
};

const DialogQuantity::Trade DialogQuantity::shop{Cmd::BUY_ITEM,
                                                 "itemId",
                                                 "ui/kit/t_buy",
                                                 "ui/kit/c_buy",
                                                 "ui/kit/c_pay",
                                                 "ui/ui_res/shangcheng_goumai_yuanbao",
                                                 "ui/ui_res/gongyong_anniuzi_goumai",
                                                 "Buy_2",
                                                 nullptr,
                                                 "Buy_3"};

const DialogQuantity::Trade DialogQuantity::exchange{
    Cmd::ACTIVE_RECHANGE, "itemId",        "ui/kit/t_swap", "ui/kit/c_swap", "ui/kit/c_zongzi",
    "ui/kit/icon_zongzi", "ui/kit/w_swap", "Buy_2",         "道具不足",      "兑换成功"};

const DialogQuantity::Trade DialogQuantity::guildShop{
    Cmd::TONG_GOODS,
    "itemId",
    "ui/kit/t_buy",
    "ui/kit/c_buy",
    "ui/ui_res/menpai_shangdian_xhgongxian_zi_img",
    "ui/ui_res/menpai_jx_gongxian_icon_img",
    "ui/ui_res/gongyong_anniuzi_goumai",
    "Buy_2",
    "门派贡献不足",
    "Buy_3",
    [](Session& session, int, int, const Json& answer) {
        if (auto& member = session.model.playerData.partyData) member->useContri -= readInt(answer, "contri");
    }};

const DialogQuantity::Trade DialogQuantity::scoreShop{Cmd::TONG_GOODS_SCORE,
                                                      "itemId",
                                                      "ui/kit/t_buy",
                                                      "ui/kit/c_buy",
                                                      "ui/ui_res/menpaizhan_xhjf_zi",
                                                      "ui/ui_res/menpai_jifen_icon_img",
                                                      "ui/ui_res/gongyong_anniuzi_goumai",
                                                      "Buy_2",
                                                      "积分不足",
                                                      "Buy_3"};

const DialogQuantity::Trade DialogQuantity::sale{Cmd::SELL_ITEM,
                                                 "id",
                                                 "ui/kit/t_sell",
                                                 "ui/kit/c_sell",
                                                 "ui/kit/c_get",
                                                 "ui/ui_res/bag_chushoujinbitubiao_img",
                                                 "ui/kit/w_sell",
                                                 "Sell_1",
                                                 nullptr,
                                                 "Sell_2",
                                                 [](Session& session, int id, int number, const Json&) {
                                                     session.model.bag.lowerItem(id, number);
                                                     session.model.eventManager.call(Hub::updateBag);
                                                 }};

DialogQuantity::DialogQuantity(Session& session, const Trade& trade, const Deal& deal, Closed closed)
    : BaseDialog(session, "DialogBuyItem"), trade(trade), deal(deal) {
    closeCallback = std::move(closed);
    const auto picture = [this](const char* name, const char* path) { widget<Image>(name).setPicture(path); };
    picture("iv_title", trade.title);
    picture("iv_count", trade.count);
    picture("iv_buy_gold", trade.total);
    picture("iv_gold", trade.coin);
    picture("iv_word", trade.button);

    const bool packs = deal.item == silver;
    const ItemRow* row = session.tables.item.getVarById(deal.item);
    showItem(session, window, deal.item);
    if (packs) picture("icon", "prop/yinbilibao1.png");
    widget<Label>("tx_name").setText(deal.name.empty() && row ? row->name : deal.name);
    widget<Label>("tx_info").setText(row ? row->description : "");
    Label& heldCaption = widget<Label>("tx_num_x");
    heldCaption.setText(session.getText(packs ? "Buy_4" : "Item_2"));
    Label& held = widget<Label>("tx_num");
    held.setText(packs ? std::to_string(session.model.playerData.moneyNum) + "万"
                       : std::to_string(session.model.bag.getItemCount(deal.item)));
    held.setPosition(held.position() + Vec2{heldCaption.size().width, 0});

    quantity.emplace(window, packs ? mostPacks : deal.most, [this](int number) { showTotal(number); });
    onClick("btn_buy", [this] { tradeNow(); });
    onClick("btn_close", [this] { close(); });
}

void DialogQuantity::onEnter() {
    BaseDialog::onEnter();
    AnimUtils::land(widget("slot"));
}

void DialogQuantity::showTotal(int number) {
    const std::int64_t total = deal.price * number;
    const std::string count = std::to_string(number) + (deal.item == silver ? "万" : "");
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
            flyRewards(session, {&trade == &sale       ? Reward{Reward::money, int(deal.price * number)}
                                 : deal.item == silver ? Reward{Reward::money, number * silverPack}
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
