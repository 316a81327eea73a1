#include "app/app.hpp"

#include "app/screens.hpp"
#include "shell/game_scene.hpp"

App::App(Settings given) : settings(std::move(given)) {
    // A newer program has the patches of an older one built in.
    if (engine().keys.getInteger("version") < settings.VERSION_VALUE)
        engine().files.writable.deleteFolder(Files::patchFolder);
}

void App::startGame() {
    sessions.push_back(
        std::make_unique<Session>(Session::Program{settings, allScreens(), clock, [this] { logout(); }}));
    const auto scene = make<GameScene>(*sessions.back());
    scene->add(engine().layouts.load("ui/Demo"));
    engine().director.restart(scene);
    forgetOldSessions();
}

void App::logout() {
    engine().bridge->loginOut();
    startGame();
}

void App::forgetOldSessions() {
    engine().loop.delayCall(
        0.1,
        [this] {
            if (engine().director.isFading()) return forgetOldSessions();
            sessions.erase(sessions.begin(), sessions.end() - 1);
            engine().dropUnused();
        },
        *this);
}
