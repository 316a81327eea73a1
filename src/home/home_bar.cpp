#include "home/home_bar.hpp"

#include "data/game_const.hpp"

using namespace GameConst;

HomeBar::HomeBar(Session& session) : BaseUI(session, "Interface_Panel") {
    const auto opens = [&](std::string_view button, int tag, bool guided) {
        onClick(button, [&session, tag, guided] {
            if (guided) session.guide.showFullMask();
            session.panels.showMainPanel(tag);
        });
    };
    opens("home_role", ROLE_PANEL_TAG, false);
    opens("home_bag", BAG_PANEL_TAG, false);
    opens("home_shop", SHOP_PANEL_TAG, false);
    opens("petBtn", PET_PANEL_TAG, true);
    opens("home_fight", GATE_PANEL_TAG, true);
    onClick("home_back", [this, &session] {
        session.panels.closeMainPanel();
        showBack(false);
    });

    session.guide.registGuideNode(widget("home_role"), NodeName::HOME_ROLE_BTN);
    session.guide.registGuideNode(widget("petBtn"), NodeName::HOME_PET_BTN);
    session.guide.registGuideNode(backBtn, NodeName::HOME_BATTLE_BTN);  // it stands where the fight does
}

void HomeBar::showBack(bool panelIsOpen) {
    fightBtn.setVisible(!panelIsOpen);
    backBtn.setVisible(panelIsOpen);
}
