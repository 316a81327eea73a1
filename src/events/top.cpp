#include "events/top.hpp"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "doors/role.hpp"
#include "shell/cells.hpp"
#include "shell/press.hpp"
#include "shell/rows.hpp"
#include "shell/scroll_bar.hpp"

Top::Top(Session& session) : FairPanel(session, "Top_Panel") {
    const auto choose = [this](int number) {
        tab = Tab(number);
        list.clear();
        updateListView();
    };
    initTab(tabs, byLevel, choose, {guildWar});
    followWithBar(list);
    onRowTap(list, [this](int) { this->session.tips.show(this->session.getText("Top_1")); });
}

const RankData& Top::ranking() const {
    return tab == byLevel ? session.model.levelRank : session.model.charmRank;
}

void Top::onOpened() { updateListView(); }

// The server is only asked when it has another edition than the one that is kept.
void Top::updateListView() {
    if (!ranking().list.empty() && ranking().self.oldTime == session.model.playerData.rankEdition)
        return showList();
    const auto came = [this, asked = tab](const Reply&) {
        if (asked == tab) showList();
    };
    sendMessage(Cmd::RANK, {{"type", int(tab)}, {"page", 1}}, {.succ = came});
}

void Top::showList() {
    const bool isEmpty = ranking().list.empty();
    widget("iv_tip").setVisible(isEmpty);
    Node& self = widget("ly_info");
    self.setVisible(!isEmpty);
    const int place = ranking().self.ranking;
    widget<Label>(self, "tx_wdpm").setText(session.getText(place > 0 ? "Top_3" : "Top_2"));
    widget<Label>(self, "tx_ranking").setText(place > 0 ? std::to_string(place) : "");
    fillRows(list, int(ranking().list.size()), [this](int index, Node& row) { showRow(index, row); });
}

void Top::showRow(int index, Node& row) {
    constexpr const char* badges[] = {"zhuangyuan", "bangyan", "tanhua"};
    const Person& person = ranking().list[size_t(index)];
    showPerson(session, row, person);
    if (person.playerId == session.model.playerData.playerId)
        onPress(widget(row, "img_avatar"), rowPress,
                [this] { session.panels.showMainPanel(Doors::SelfInfo); });

    const bool hasBadge = index < int(std::size(badges));
    Image& badge = widget<Image>(row, "iv_ranking");
    badge.setVisible(hasBadge);
    if (hasBadge) badge.setPicture(fmt::format("ui/ui_res/paihangbang_{}_img", badges[index]));
    widget<Label>(row, "tx_ranking").setText(hasBadge ? "" : std::to_string(index + 1));

    widget<Image>(row, "iv_value")
        .setPicture(tab == byLevel ? "ui/ui_res/paihangbang_dengjizi_img"
                                   : "ui/ui_res/juese_ziliao_meiliz_img");
    widget<Label>(row, "tx_value").setText(std::to_string(tab == byLevel ? person.level : person.glamour));
}
