#include "home/home_bar.hpp"

#include "doors/bag.hpp"
#include "doors/climb.hpp"
#include "doors/pets.hpp"
#include "doors/role.hpp"
#include "doors/shop.hpp"

HomeBar::HomeBar(Session& session) : BaseUI(session, "Interface_Panel") {
    const auto opens = [&](std::string_view button, const auto& door, bool guided) {
        onClick(button, [&session, door, guided] {
            if (guided) session.guide.showFullMask();
            session.panels.showMainPanel(door);
        });
    };
    opens("home_role", Doors::RolePanel, false);
    opens("home_bag", Doors::BagPanel, false);
    opens("home_shop", Doors::Shop, false);
    opens("petBtn", Doors::PetPanel, true);
    opens("home_fight", Doors::GatePanel, true);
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
