#pragma once

#include <fmt/format.h>

#include <chrono>
#include <thread>

#include "app/app.hpp"
#include "engine/bridge/desktop_bridge.hpp"
#include "server/local_server.hpp"
#include "shell/game_scene.hpp"
#include "support/test_engine.hpp"

// The program as players have it, with a real server of its own on this machine, but without window and
// sound. Frames pass as fast as they can; waitFor() gives the server its time.
class WholeGame : public TestEngine {
public:
    explicit WholeGame(Settings settings = {}, int height = 960)
        : TestEngine(PROJECT_FOLDER, 640, height, devicesWithNetwork(*this)), app([&] {
              settings.server = *server.start({.program = PROJECT_FOLDER, .folder = world});
              return std::move(settings);
          }()) {
        app.start();
    }

    void waitFor(const std::function<bool()>& done) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!done()) {
            if (std::chrono::steady_clock::now() > end)
                throw std::runtime_error(fmt::format("waited in vain; on the screen stands: {}",
                                                     fmt::join(shownTexts(scene()), ", ")));
            engine.frame();
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
    }
    // A text of that key, or a finished one, somewhere on the screen.
    void waitForText(const std::string& text) {
        waitFor([&] {
            for (const std::string& shown : shownTexts(scene()))
                if (shown.find(text) != shown.npos) return true;
            return false;
        });
        seconds(0.5);  // what moves has come to rest
    }
    // A widget that can be tapped.
    void waitForWidget(std::string_view name) {
        waitFor([&] {
            if (engine.director.isFading()) return false;
            for (const NodeRef& child : scene().children())
                if (const Node* here = child->find(name); here && isShown(*here)) return true;
            return false;
        });
        seconds(0.5);
    }
    // Waits for it first.
    void tap(std::string_view name) {
        waitForWidget(name);
        TestEngine::tap(name);
    }
    using TestEngine::tap;

    Session& session() { return dynamic_cast<GameScene&>(scene()).session; }

    const std::filesystem::path world = folder.path / "server";
    LocalServer server;
    // Requests that this says true to get lost.
    std::function<bool(const HttpRequest&)> loses;
    // What the channel's own sign-out does.
    std::function<void()> channelLogout;
    App app;

private:
    class Network : public Http {
    public:
        Network(WholeGame& game, Loop& loop) : game(game), loop(loop), http(loop) {}

        void send(HttpRequest request, Callback callback, Life life) override {
            if (game.loses && game.loses(request))
                loop.answer([callback = std::move(callback)] { callback(false, ""); }, std::move(life));
            else
                http.send(std::move(request), std::move(callback), std::move(life));
        }

    private:
        WholeGame& game;
        Loop& loop;
        CurlHttp http;
    };
    class Channel : public DesktopBridge {
    public:
        Channel(WholeGame& game, Engine& engine) : DesktopBridge(engine), game(game) {}

        void setLogoutCallback(std::function<void()> callback, Life) override {
            game.channelLogout = std::move(callback);
        }

    private:
        WholeGame& game;
    };

    static Engine::Devices devicesWithNetwork(WholeGame& game) {
        Engine::Devices devices = TestEngine::devices();
        devices.http = [&game](Loop& loop) { return std::make_unique<Network>(game, loop); };
        devices.bridge = [&game](Engine& engine) { return std::make_unique<Channel>(game, engine); };
        return devices;
    }
    static bool isShown(const Node& node) {
        for (const Node* one = &node; one; one = one->parent())
            if (!one->isVisible() || one->opacity() <= 0) return false;
        return true;
    }
};
