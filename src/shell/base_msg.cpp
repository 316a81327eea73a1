#include "shell/base_msg.hpp"

#include "data/time_texts.hpp"
#include "shell/anim_utils.hpp"
#include "shell/rows.hpp"
#include "shell/scroll_bar.hpp"

constexpr float cellGap = 8;

BaseMsg::BaseMsg(Session& session, const std::string& layout) : BaseUI(session, layout) {
    fillTable(
        tableView, widget("li_item"), cellGap, [this] { return count(); },
        [this](int index, Node& content) { fillCell(index, content); });
    followWithBar(tableView);
    every(60, [this] { refresh(); });  // each tells how many minutes ago it came
    if (root->find("btn_back")) onClick("btn_back", [this] { close(); });
}

void BaseMsg::onEnter() {
    BaseUI::onEnter();
    updateCallback(false);
    reload();
    if (Node* tip = root->find("iv_tip")) tip->setVisible(false);  // the first answer may bring some
    AnimUtils::runInTableViewTopAction(tableView, count(), [this] { updateData(); });
}

void BaseMsg::runOutAnim(const std::function<void()>& ended) {
    AnimUtils::runOutTableViewTopAction(tableView, count(), ended);
}

void BaseMsg::reload() {
    tableView.reload();
    updateCount();
}

void BaseMsg::refresh() {
    tableView.refresh();
    updateCount();
}

void BaseMsg::updateCount() {
    if (Node* tip = root->find("iv_tip")) tip->setVisible(count() == 0);
    if (auto* number = root->find<Label>("tx_num")) number->setText(std::to_string(count()));
}

void BaseMsg::fillCell(int index, Node& content) {
    setTableCell(index, content);
    if (auto* time = content.find<Label>("tx_time"))
        time->setText(getItemTime(timeOf(index), session.model.now(), session.tables.language));
}

void BaseMsg::updateCallback(bool haveNew) {
    Node* mark = root->find("iv_ball");
    if (!mark) return;
    if (haveNew)
        AnimUtils::showBallAnim(*mark, 32);
    else
        AnimUtils::hideBallAnim(*mark);
}
