#include "events/work_reward_panel.hpp"

#include "config/config_item.hpp"
#include "config/config_shop.hpp"
#include "doors/dialog.hpp"
#include "reward/tip_item.hpp"
#include "shell/anim_utils.hpp"
#include "shell/cells.hpp"
#include "shell/colors.hpp"
#include "shell/rows.hpp"
#include "shell/scroll_bar.hpp"

WorkRewardPanel::WorkRewardPanel(Session& session) : FairPanel(session, "WorkReward") {
    showTexts();
    followWithBar(list);
    onRowTap(list, [this](int index) { exchange(index); });
}

void WorkRewardPanel::onOpened() {
    fillRows(list, session.tables.exchange.getSize(), [this](int index, Node& row) { showRow(index, row); });
}

void WorkRewardPanel::showTexts() {
    widget<Label>("tipTxt").setText(session.getText("Event_5", timeOf(int(ServerActive::exchange))));
    const int material = session.tables.exchange.all().front()->material.id;
    widget<Label>("numTxt").setText(std::to_string(session.model.bag.getItemCount(material)));
}

void WorkRewardPanel::showRow(int index, Node& row) {
    const ExchangeRow& offer = *session.tables.exchange.all()[size_t(index)];
    const ItemRow* item = session.tables.item.getVarById(offer.item_id);
    const Reward goods = {item->type == ItemType::attire ? Reward::dress : Reward::item, 1, item->id};
    showReward(session, row, goods);
    tellWhileHeld(session, widget(row, "slot"), goods);
    Label& name = widget<Label>(row, "txt_name");
    name.setText(item->name);
    name.setTextColor(getColorByType(item->quality));
    widget<Label>(row, "descTxt").setText(item->description);
    widget<Label>(row, "prop_txt").setText(std::to_string(offer.material.count));
}

void WorkRewardPanel::exchange(int index) {
    const ExchangeRow& offer = *session.tables.exchange.all()[size_t(index)];
    const bool isDress = session.tables.item.getVarById(offer.item_id)->type == ItemType::attire;
    const auto counted = [this] {
        Label& held = widget<Label>("numTxt");
        const std::string before = held.text();
        showTexts();
        if (held.text() != before) AnimUtils::hop(held);
    };
    open(isDress ? Doors::DialogExchangeAttire : Doors::DialogExchangeItem, offer.id, counted);
}
