#include "app/screens.hpp"

#include "chat/msg_menu.hpp"
#include "data/game_const.hpp"
#include "reward/lack_panel.hpp"
#include "shell/doors.hpp"
#include "shell/game_scene.hpp"

// The one place that knows every feature: a line for each screen.
//     screens.add<Shop>(GameConst::SHOP_PANEL_TAG);
//     screens.add<ChatOther>(Doors::ChatOther);
//     screens.add<HomeScene>(Doors::HomeScene);
const Screens& allScreens() {
    static const Screens screens = [] {
        Screens screens;
        screens.add<MsgMenu>(GameConst::TALK_MENU_TAG);
        screens.add<LackPanel>(Doors::LackPanel);
        screens.add<GameScene>(Doors::HomeScene);
        return screens;
    }();
    return screens;
}
