#include <thread>

#include "engine/engine.hpp"
#include "login/base_login.hpp"
#include "login/entry_scene.hpp"
#include "login/update_alert.hpp"
#include "shots/shots.hpp"

// Every step from the icon to the gate, as a player walks it.

static void frames(double seconds) {
    for (int frame = 0; frame < int(seconds * 60); ++frame) {
        engine().frame();
        std::this_thread::sleep_for(std::chrono::microseconds(200));  // for the server
    }
}

static void tap(const char* name) {
    Node* widget = nullptr;
    for (const NodeRef& child : engine().director.runningScene()->children())
        if (Node* found = child->find(name); found && found->isVisible()) widget = found;
    if (!widget) return;
    const Vec2 point = widget->toWorld({widget->size().width / 2, widget->size().height / 2});
    engine().input.touch(Touch::began, point);
    engine().input.touch(Touch::ended, point);
    frames(1);
}

// The sign-in scene of that kind, after these taps.
static Shot login(const char* name, std::vector<const char*> taps, int type = 1, double seconds = 0.5) {
    return {name,
            [taps, type](Session& session, Scene&) {
                session.settings.LOGIN_TYPE = type;
                engine().director.replaceScene(make<BaseLogin>(session, false));
                frames(2);
                for (const char* widget : taps) tap(widget);
            },
            seconds};
}

std::vector<Shot> loginShots() {
    return {
        {"entry", [](Session& session,
                     Scene&) { engine().director.replaceScene(make<EntryScene>(session.settings, [] {})); }},
        login("login_notice", {}),
        login("login_account", {"btn_close"}),
        login("login_channel", {"btn_close"}, 4),
        login("login_two_channels", {"btn_close"}, 3),
        login("login_server", {"btn_close", "entryBtn"}),
        login("login_scroll", {"btn_close", "entryBtn", "btn_set"}),
        login("login_create", {"btn_close", "entryBtn", "loginBtn"}),
        {"login_update",
         [](Session& session, Scene& scene) {
             scene.add(make<UpdateAlert>(session, "仙界已焕然一新，此版本无法继续前行。&请更新后再来。"));
         }},
    };
}
