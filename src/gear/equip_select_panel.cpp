#include "gear/equip_select_panel.hpp"

#include <fmt/format.h>

#include <algorithm>

#include "shell/cells.hpp"
#include "shell/rows.hpp"
#include "shell/scroll_bar.hpp"

EquipSelectPanel::EquipSelectPanel(Session& session, const Doors::EquipChoice& wanted)
    : BaseDialog(session, "EquipSelectPanel"), choice(wanted) {
    // Who takes several looks for the least of them, which the bag has last.
    if (choice.most > 1) std::reverse(choice.pieces.begin(), choice.pieces.end());
    widget("emptyTxt").setVisible(choice.pieces.empty());
    onRowTap(list, [this](int index) { tap(index); });
    followWithBar(list);
    onClick("closeBtn", [this] { close(); });
    onClick("okBtn", [this] {
        close([choice = choice] {
            if (choice.chosen && !choice.ticked.empty()) choice.chosen(choice.ticked);
        });
    });
}

void EquipSelectPanel::onEnter() {
    BaseDialog::onEnter();
    fillRows(list, int(choice.pieces.size()), [this](int index, Node& row) {
        showEquip(session, row, *choice.pieces[size_t(index)]);
        showTick(index);
    });
    showCount();
}

bool EquipSelectPanel::isTicked(const Item* piece) const {
    return std::find(choice.ticked.begin(), choice.ticked.end(), piece) != choice.ticked.end();
}

void EquipSelectPanel::tap(int index) {
    const Item* piece = choice.pieces[size_t(index)];
    if (isTicked(piece)) {
        std::erase(choice.ticked, piece);
    } else {
        if (choice.most == 1) choice.ticked.clear();
        if (int(choice.ticked.size()) >= choice.most)
            return session.tips.show(session.getText("Equip_make_8", choice.most));
        choice.ticked.push_back(piece);
    }
    for (int i = 0; i < list.count(); ++i) showTick(i);
    showCount();
}

void EquipSelectPanel::showTick(int index) {
    const bool ticked = isTicked(choice.pieces[size_t(index)]);
    Node& row = *list.row(index);
    widget<CheckBox>(row, "checkBox").setSelected(ticked);
    widget(row, "chosen").setVisible(ticked);
}

void EquipSelectPanel::showCount() {
    widget<Label>("countTxt")
        .setText(choice.most > 1 ? fmt::format("{}/{}", choice.ticked.size(), choice.most) : "");
}
