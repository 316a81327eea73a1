#include <chrono>
#include <thread>

#include "app/closed_world.hpp"
#include "engine/engine.hpp"
#include "login/base_login.hpp"
#include "login/entry_scene.hpp"
#include "login/server_ui.hpp"
#include "login/update_alert.hpp"
#include "shots/shots.hpp"

// Every step from the icon to the gate, as a player walks it.

static void frames(double seconds) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
        engine().frame();
        std::this_thread::sleep_for(std::chrono::microseconds(200));  // for the server
    }
}

static void press(const char* widget) {
    tap({widget});
    frames(1);
}

// The sign-in scene of that kind, after these taps.
static Shot login(const char* name, const std::vector<const char*>& taps, int type = 1) {
    return {name, [taps, type](Session& session, Scene&) {
                session.settings.LOGIN_TYPE = type;
                if (type == 3) session.settings.SERVER_TYPE = 3;
                engine().director.replaceScene(make<BaseLogin>(session, false));
                frames(2);
                for (const char* widget : taps) press(widget);
            }};
}

// An account that was played on both lines.
static void showCharacters(Session& session, Scene& scene) {
    session.model.identity.openId = "77";
    session.model.characters.saveCharacterData(
        {.openId = "77", .name = "青霜仙子", .level = 86, .sex = 1, .serverId = 1, .playerId = "77"});
    session.model.characters.saveCharacterData(
        {.openId = "77", .name = "云中鹤", .level = 9, .sex = 2, .serverId = 2, .playerId = "77b"});
    scene.add(make<ServerUI>(session, [] {}));
    press("btn_set");
}

static void showDownload(Session& session, Scene& scene) {
    LoginView& view = scene.add(make<LoginView>(session));
    view.showInstalled("1.0.90");
    view.showNewest("1.0.92");
    view.showLoading(true);
    view.showTask(session.getText("Update_1", "1.0.91"));
    view.showProgress(session.getText("Update_2", 45, "3.52", "7.81"), 45);
}

std::vector<Shot> loginShots() {
    return {
        {"entry", [](Session& session,
                     Scene&) { engine().director.replaceScene(make<EntryScene>(session.settings, [] {})); }},
        {"closed_world",
         [](Session&, Scene&) {
             engine().director.replaceScene(
                 make<ClosedWorld>(WorldFault::lost, "/home/player/.local/share/mistpeak/server"));
         }},
        login("login_notice", {}),
        login("login_account", {"btn_close"}),
        login("login_channel", {"btn_close"}, 4),
        login("login_two_channels", {"btn_close"}, 3),
        login("login_server", {"btn_close", "entryBtn"}),
        login("login_scroll", {"btn_close", "entryBtn", "btn_set"}),
        login("login_create", {"btn_close", "entryBtn", "loginBtn"}),
        {"login_characters", showCharacters, 1},
        {"login_download", showDownload, 2},
        {"login_question",
         [](Session& session, Scene& scene) {
             showDownload(session, scene);
             session.alert.show(session.getText("Update_11", "7.8M"),
                                {.size = {494, 212}, .yesLabel = Alert::updateStr});
         }},
        {"login_no_server",
         [](Session& session, Scene& scene) {
             LoginView& view = scene.add(make<LoginView>(session));
             view.showHint(session.getText("Update_12"));
         }},
        {"login_update",
         [](Session& session, Scene& scene) {
             scene.add(make<UpdateAlert>(session, "仙界已焕然一新，此版本无法继续前行。&请更新后再来。"));
         }},
    };
}
