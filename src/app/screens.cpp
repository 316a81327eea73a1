#include "app/screens.hpp"

#include "chat/msg_menu.hpp"
#include "data/game_const.hpp"
#include "home/fam_ui.hpp"
#include "home/home_scene.hpp"
#include "reward/lack_panel.hpp"
#include "shell/doors.hpp"

// The one place that knows every feature: a line for each screen.
//     screens.add<Shop>(GameConst::SHOP_PANEL_TAG);
//     screens.add<ChatOther>(Doors::ChatOther);
const Screens& allScreens() {
    static const Screens screens = [] {
        Screens screens;
        screens.add<MsgMenu>(GameConst::TALK_MENU_TAG);
        screens.add<LackPanel>(Doors::LackPanel);
        screens.add<FamUI>(GameConst::FAM_TAG);
        screens.add<HomeScene>(Doors::HomeScene);
        return screens;
    }();
    return screens;
}
