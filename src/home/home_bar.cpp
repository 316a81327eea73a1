#include "home/home_bar.hpp"

#include "doors/bag.hpp"
#include "doors/climb.hpp"
#include "doors/pets.hpp"
#include "doors/role.hpp"
#include "doors/shop.hpp"

HomeBar::HomeBar(Session& session) : BaseUI(session, "Interface_Panel") {
    const auto opens = [&](std::string_view button, const auto& door) {
        onClick(button, [&session, door] {
            session.guide.showFullMask();
            session.panels.showMainPanel(door);
        });
    };
    opens("home_role", Doors::RolePanel);
    opens("home_bag", Doors::BagPanel);
    opens("home_shop", Doors::Shop);
    opens("petBtn", Doors::PetPanel);
    opens("home_fight", Doors::GatePanel);
    onClick("home_back", [this, &session] {
        session.panels.closeMainPanel();
        showBack(false);
    });

    session.guide.registGuideNode(widget("home_role"), NodeName::HOME_ROLE_BTN);
    session.guide.registGuideNode(widget("petBtn"), NodeName::HOME_PET_BTN);
    session.guide.registGuideNode(fightBtn, NodeName::HOME_BATTLE_BTN);
}

void HomeBar::showBack(bool panelIsOpen) {
    fightBtn.setVisible(!panelIsOpen);
    backBtn.setVisible(panelIsOpen);
}
