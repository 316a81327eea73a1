// shots [--scale S] [--film N] DIR [NAME…]: writes pictures at both heights: of each layout file or listed
// shot that is named, else of all that is listed. A scale draws them for a larger window; a film is N
// pictures of each, half a second apart.
#include <algorithm>
#include <filesystem>

#include <fmt/format.h>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

#include "app/screens.hpp"
#include "engine/platform/gl_renderer.hpp"
#include "engine/platform/window.hpp"
#include "server/local_server.hpp"
#include "shell/game_scene.hpp"
#include "shots/shots.hpp"
#include "support/scripted_http.hpp"
#include "support/temporary_folder.hpp"

namespace fs = std::filesystem;

static void save(const Engine& engine, const fs::path& path) {
    const auto pixels = static_cast<const GlRenderer&>(*engine.renderer).readPixels();
    const int width = int(engine.screen.deviceSize().width), height = int(engine.screen.deviceSize().height);
    stbi_write_png(path.c_str(), width, height, 4, pixels.data(), width * 4);
}

void tap(std::string_view name) {
    Node* widget = nullptr;
    for (const NodeRef& child : engine().director.runningScene()->children())
        if (Node* found = child->find(name); found && found->isVisible()) widget = found;
    if (!widget) return;
    const Vec2 point = widget->toWorld({widget->size().width / 2, widget->size().height / 2});
    engine().input.touch(Touch::began, point);
    engine().input.touch(Touch::ended, point);
}

// A layout file as it stands.
static Shot layoutShot(const char* name) {
    return {name, [name](Session&, Scene& scene) {
                scene.removeAllChildren();
                scene.add(engine().layouts.load(std::string("ui/") + name));
            }};
}

// Goes over the network, unless a shot has a server of its own in here.
class EitherHttp : public ScriptedHttp {
public:
    explicit EitherHttp(Loop& loop) : ScriptedHttp(loop), network(loop) {}

    void send(HttpRequest request, Callback callback, Life life) override {
        if (server)
            ScriptedHttp::send(std::move(request), std::move(callback), std::move(life));
        else
            network.send(std::move(request), std::move(callback), std::move(life));
    }

private:
    CurlHttp network;
};

int main(int count, char** arguments) {
    std::vector<const char*> words(arguments + 1, arguments + count);
    double scale = 1, film = 1;
    for (const auto& [option, value] : {std::pair{"--scale", &scale}, {"--film", &film}})
        if (words.size() > 1 && words[0] == std::string(option)) {
            *value = std::atof(words[1]);
            words.erase(words.begin(), words.begin() + 2);
        }
    if (words.empty() || scale <= 0) return 1;
    const fs::path target = words.front();
    fs::create_directories(target);

    std::vector<Shot> listed;
    for (const auto& feature :
         {engineShots(), shellShots(), dialogShots(), cellShots(), rewardShots(), loginShots(), homeShots()})
        listed.insert(listed.end(), feature.begin(), feature.end());
    std::vector<Shot> wanted;
    for (size_t i = 1; i < words.size(); ++i) {
        const auto known = std::find_if(listed.begin(), listed.end(),
                                        [&](const Shot& shot) { return shot.name == std::string(words[i]); });
        wanted.push_back(known == listed.end() ? layoutShot(words[i]) : *known);
    }
    if (wanted.empty()) wanted = listed;

    const TemporaryFolder world;
    LocalServer server;
    const Result<std::string> address = server.start({.program = PROJECT_FOLDER, .folder = world.path});

    for (const int height : {960, 1138}) {
        Window window("shots", int(640 * scale), int(height * scale));
        const TemporaryFolder own;
        Engine::Devices devices = window.devices();
        devices.sound = [](const Files&) { return std::make_unique<SilentSound>(); };
        devices.http = [](Loop& loop) { return std::make_unique<EitherHttp>(loop); };
        Engine engine(PROJECT_FOLDER, own.path, window.screen(), devices);
        const SystemClock clock;
        const Screens& screens = allScreens();
        for (const Shot& shot : wanted) {
            Settings settings;
            if (address) settings.server = *address;
            Session session({settings, screens, clock});
            const auto scene = make<GameScene>(session);
            scene->add(make<Image>("scene/newbg.jpg")).setPosition(320, float(height) / 2);
            engine.director.replaceScene(scene);
            shot.show(session, *scene);
            const auto play = [&](double seconds) {
                for (int frame = 0; frame < int(seconds * 60); ++frame) engine.frame();
                engine.draw();
            };
            const std::string name = std::string(shot.name) + "-" + std::to_string(height);
            play(shot.seconds);
            if (film == 1) save(engine, target / (name + ".png"));
            for (int number = 1; film > 1 && number <= int(film); ++number, play(0.5))
                save(engine, target / fmt::format("{}-{:02}.png", name, number));
        }
    }
}
