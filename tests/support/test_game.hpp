#pragma once

#include "core/log.hpp"
#include "shell/base_ui.hpp"
#include "shell/game_scene.hpp"
#include "support/test_engine.hpp"

// The client without window, sound and network, with a session and an empty scene, and nobody signed in.
class TestGame : public TestEngine {
public:
    explicit TestGame(Screens screens = {}, int height = 960)
        : TestEngine(PROJECT_FOLDER, 640, height),
          screens(std::move(screens)),
          session({settings, this->screens, clock}) {
        engine.director.replaceScene(make<GameScene>(session));
    }

    Settings settings{.server = "http://server"};
    const Screens screens;
    SetClock clock{1'700'000'000};
    Session session;

protected:
    // What has just opened takes no taps yet.
    void settle() override {
        while (scene().find(BaseUI::settling)) frames(1);
    }
};
