#include "shell/base_msg.hpp"

#include "data/time_texts.hpp"
#include "shell/anim_utils.hpp"
#include "shell/scroll_bar.hpp"

constexpr float cellGap = 8;

BaseMsg::BaseMsg(Session& session, const std::string& layout)
    : BaseUI(session, layout), cellModel(widget("li_item").shared_from_this()) {
    cellModel->removeFromParent();
    cellModel->setVisible(true);
    const auto length = [this](int index) {
        return cellModel->size().height + (index + 1 < count() ? cellGap : 0);
    };
    tableView.setSource({
        .count = [this] { return count(); },
        .length = length,
        .cell =
            [this, length](int index, NodeRef cell) {
                if (!cell) {
                    cell = make<Node>();
                    cell->add(cellModel->clone()).setAnchor({0.5f, 1});
                }
                cell->setSize({tableView.size().width, length(index)});
                Node& content = *cell->children().front();
                content.setPosition(cell->size().width / 2, cell->size().height);
                setTableCell(index, content);
                return cell;
            },
    });
    followWithBar(tableView);
    if (root->find("btn_back")) onClick("btn_back", [this] { close(); });
}

void BaseMsg::onEnter() {
    BaseUI::onEnter();
    updateCallback(false);
    reload();
    AnimUtils::runInTableViewTopAction(tableView, count(), [this] { updateData(); });
}

void BaseMsg::close(std::function<void()> closed) {
    AnimUtils::runOutTableViewTopAction(tableView, count(),
                                        [this, closed = std::move(closed)] { BaseUI::close(closed); });
}

void BaseMsg::reload() {
    tableView.reload();
    if (Node* tip = root->find("iv_tip")) tip->setVisible(count() == 0);
    if (auto* number = root->find<Label>("tx_num")) number->setText(std::to_string(count()));
    updateCellTime();
}

void BaseMsg::updateCellTime() {
    const Seconds now = session.model.clock.getSystemTime();
    for (int i = 0; i < count(); ++i)
        if (Node* cell = tableView.cellAt(i))
            if (auto* time = cell->find<Label>("tx_time"))
                time->setText(getItemTime(timeOf(i), now, session.tables.language));
}

void BaseMsg::updateCallback(bool haveNew) {
    Node* mark = root->find("iv_ball");
    if (!mark) return;
    if (haveNew)
        AnimUtils::showBallAnim(*mark, 32);
    else
        AnimUtils::hideBallAnim(*mark);
}
