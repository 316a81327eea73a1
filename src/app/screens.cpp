#include "app/screens.hpp"

#include "doors/gear.hpp"
#include "doors/home.hpp"
#include "doors/reward.hpp"
#include "doors/talk.hpp"
#include "gear/equip_select_panel.hpp"
#include "home/fam_ui.hpp"
#include "home/home_scene.hpp"
#include "reward/lack_panel.hpp"
#include "talk/msg_menu.hpp"

// The one place that knows every feature: a line for each screen.
const Screens& allScreens() {
    static const Screens screens = [] {
        Screens screens;
        screens.add<EquipSelectPanel>(Doors::EquipSelectPanel);
        screens.add<FamUI>(Doors::FamUI);
        screens.add<HomeScene>(Doors::HomeScene);
        screens.add<LackPanel>(Doors::LackPanel);
        screens.add<MsgMenu>(Doors::MsgMenu);
        return screens;
    }();
    return screens;
}
