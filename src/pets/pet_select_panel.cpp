#include "pets/pet_select_panel.hpp"

#include <algorithm>

#include "dialog/dialog_ask.hpp"
#include "shell/anim_utils.hpp"
#include "shell/cells.hpp"
#include "shell/rows.hpp"
#include "shell/scroll_bar.hpp"

PetSelectPanel::PetSelectPanel(Session& session, const Doors::PetChoice& choice)
    : BaseUI(session, "PetSelectPanel"),
      choice(choice),
      most(choice.wish.use == PetRules::Use::merge ? 3 : 1),
      pets(PetRules::choose(session.model.pets, choice.wish, session.tables.petGrow)),
      ticked(choice.ticked) {
    if (most == 1)
        widget<CheckBox>(*list.rowModel(), "checkBox").setPictures("ui/kit/radio", "ui/kit/radio_dot");
    widget("emptyTxt").setVisible(pets.empty());
    onRowTap(list, [this](int index) { tap(index); });
    followWithBar(list);
    fillRows(list, int(pets.size()), [this](int index, Node& row) {
        showPet(this->session, row, *pets[size_t(index)]);
        showTick(index);
    });
    onClick("closeBtn", [this] { close(); });
    onClick("okBtn", [this] {
        if (this->choice.chosen && !ticked.empty()) this->choice.chosen(ticked);
        close();
    });
}

bool PetSelectPanel::isTicked(int index) const {
    return std::find(ticked.begin(), ticked.end(), pets[size_t(index)]->id) != ticked.end();
}

void PetSelectPanel::tap(int index) {
    const Pet& pet = *pets[size_t(index)];
    if (isTicked(index)) {
        std::erase(ticked, pet.id);
        return showTicks();
    }
    if (most == 1) ticked.clear();
    if (int(ticked.size()) == most) return session.tips.show(session.getText("Pet_41"));
    showTicks();
    const bool isPrecious = choice.wish.use == PetRules::Use::vice && pet.sl > 0;
    if (!isPrecious) return tick(pet.id);
    open<DialogAsk>("Pet_42", [this, id = pet.id] { tick(id); });
}

void PetSelectPanel::tick(int id) {
    ticked.push_back(id);
    showTicks();
}

void PetSelectPanel::showTicks() {
    for (int i = 0; i < list.count(); ++i) showTick(i);
}

void PetSelectPanel::showTick(int index) {
    Node& row = *list.row(index);
    auto& box = widget<CheckBox>(row, "checkBox");
    const bool isChosen = isTicked(index);
    if (isChosen && !box.isSelected()) AnimUtils::hop(box);
    box.setSelected(isChosen);
    static_cast<Image&>(row).setPicture(isChosen ? "ui/kit/row_hot" : "ui/kit/row");
}
