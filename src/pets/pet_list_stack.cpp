#include "pets/pet_list_stack.hpp"

#include "pets/open_pet_panel.hpp"
#include "pets/pet_info_page.hpp"
#include "pets/pet_stage.hpp"
#include "shell/cells.hpp"
#include "shell/rows.hpp"
#include "shell/scroll_bar.hpp"

PetListStack::PetListStack(Session& session) : PetTab(session, "PetListStack") {
    onRowTap(list, [this](int index) { tap(index); });
    followWithBar(list);
    widget("light").add(session.armatures.create(GameConst::BTN_LIGHT_EFFECT)).play("Animation1");
    session.guide.registGuideNode(widget("callBtn"), NodeName::GOING_PET_BTN);
    onClick("callBtn", [&session] {
        session.guide.showFullMask();
        session.panels.showMainPanel(Doors::PetBuyPanel);
    });
    for (const auto& event : {ModelEvent::PET_DELETE_UPDATE, ModelEvent::PET_STATUS_UPDATE})
        on(event, [this] {
            if (isOnStage()) begin();
        });
}

void PetListStack::onEnter() {
    PetTab::onEnter();
    after(0.5, [this] {
        for (const int step : {52, 58, 61, 64})
            if (session.guide.curStep() == step) return session.guide.doGuide();
    });
}

void PetListStack::begin() {
    const bool hasPets = !session.model.pets.petTable().empty();
    widget("noPetImg").setVisible(!hasPets);
    fillRows(list, hasPets ? rows() : 0, [this](int index, Node& row) { showRow(index, row); });

    // The eggs rock, and the one on the button faster when it can be called with a charm.
    const bool hasCharm = session.model.bag.getItemCount(PetRules::charm) > 0;
    PetStage::rock(widget("egg"), 2.5f);
    PetStage::rock(widget("callEgg"), hasCharm ? 1.2f : 4);
}

// The last one sells another place, as long as there are any.
int PetListStack::rows() const {
    const int places = session.model.playerData.roleMax;
    return places < PetRules::mostPlaces ? places + 1 : places;
}

void PetListStack::showRow(int index, Node& row) {
    const PetData::Pets& pets = session.model.pets.petTable();
    const bool hasPet = index < int(pets.size());
    widget(row, "pet").setVisible(hasPet);
    widget(row, "empty").setVisible(!hasPet);
    if (hasPet)
        showPet(session, row, *pets[size_t(index)]);
    else
        showEmpty(index, row);
    if (index == 0) session.guide.registGuideNode(row, NodeName::FIRST_PET_BTN);
}

void PetListStack::showEmpty(int index, Node& row) {
    const PlayerData& player = session.model.playerData;
    const bool isForSale = index >= player.roleMax;
    const bool mayFight = index == int(session.model.pets.petTable().size()) &&
                          player.FRole.has_value() != player.SRole.has_value();
    widget<Image>(row, "grid")
        .setPicture(isForSale ? "ui/ui_res/chongwu_daisuodkuang_img" : "ui/ui_res/chongwu_konggezi_img");
    widget<Image>(row, "tipImg")
        .setPicture(isForSale  ? "ui/ui_res/chongwu_zi_dianjigoumailan_img"
                    : mayFight ? "ui/ui_res/chongwu_zi_2haochuzhan_img"
                               : "ui/ui_res/chongwu_zi_meiyouchongwu_img");
    widget(row, "price").setVisible(isForSale);
    widget<Label>(row, "txt_price").setText(std::to_string(PetRules::placePrice(player.roleMax + 1)));
}

void PetListStack::tap(int index) {
    const PetData::Pets& pets = session.model.pets.petTable();
    if (index < int(pets.size())) {
        session.guide.showFullMask();
        open<PetInfoPage>(pets[size_t(index)]->id);
    } else if (index >= session.model.playerData.roleMax) {
        open<OpenPetPanel>([this] { placeBought(); });
    } else {
        tell("Pet_23");
    }
}

void PetListStack::placeBought() {
    tell("Pet_21");
    const int bought = session.model.playerData.roleMax - 1;
    if (Node* row = list.row(bought)) showEmpty(bought, *row);
    if (rows() > list.count()) showRow(list.count(), list.append());
    list.scrollToEnd(0.5f);
}
