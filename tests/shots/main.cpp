// Draws pictures of screens: see tools/shots.
#include <algorithm>
#include <filesystem>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

#include "app/screens.hpp"
#include "core/log.hpp"
#include "core/string_utils.hpp"
#include "engine/platform/gl_renderer.hpp"
#include "engine/platform/window.hpp"
#include "server/by_hand.hpp"
#include "server/local_server.hpp"
#include "shell/game_scene.hpp"
#include "shots/shots.hpp"
#include "support/scripted_http.hpp"
#include "support/temporary_folder.hpp"

namespace fs = std::filesystem;

// What the command line asks for.
struct Options {
    fs::path folder;
    double scale = 0;                 // of the window; 0: 1, or a half for several frames
    int frames = 1;                   // side by side
    double every = 0.1;               // seconds from one to the next
    double after = -1;                // seconds until the first; below 0: as the shot says
    std::vector<std::string> player;  // changes of the player who opens a screen: see server/by_hand.hpp
    std::vector<std::string> taps;    // widgets that he taps then, one after the other
    std::vector<std::string> names;

    bool read(int count, char** arguments) {
        for (int i = 1; i < count; ++i) {
            const std::string_view word = arguments[i];
            if (!word.starts_with("--")) {
                if (folder.empty())
                    folder = word;
                else
                    names.emplace_back(word);
            } else if (++i == count) {
                return false;
            } else if (word == "--scale") {
                scale = std::atof(arguments[i]);
            } else if (word == "--frames") {
                frames = std::atoi(arguments[i]);
            } else if (word == "--every") {
                every = std::atof(arguments[i]);
            } else if (word == "--after") {
                after = std::atof(arguments[i]);
            } else if (word == "--player") {
                player = StringUtils::split(arguments[i], ", ");
            } else if (word == "--tap") {
                taps = StringUtils::split(arguments[i], ", ");
            } else {
                return false;
            }
        }
        if (scale == 0) scale = frames > 1 ? 0.5 : 1;
        return !folder.empty() && scale > 0 && frames > 0;
    }
};

// Pictures of one size, in rows.
class Sheet {
public:
    Sheet(const Engine& engine, int count)
        : engine(engine),
          width(int(engine.screen.deviceSize().width)),
          height(int(engine.screen.deviceSize().height)),
          columns(std::min(count, mostColumns)),
          rows((count + columns - 1) / columns),
          pixels(size_t(columns * width) * size_t(rows * height) * 4) {}

    void take() {
        const auto picture = static_cast<const GlRenderer&>(*engine.renderer).readPixels();
        const size_t line = size_t(width) * 4;
        for (int y = 0; y < height; ++y)
            std::copy_n(picture.data() + size_t(y) * line, line,
                        pixels.data() + (size_t(taken / columns * height + y) * size_t(columns) +
                                         size_t(taken % columns)) *
                                            line);
        ++taken;
    }
    void save(const fs::path& path) const {
        stbi_write_png(path.c_str(), columns * width, rows * height, 4, pixels.data(), columns * width * 4);
    }

private:
    static constexpr int mostColumns = 6;

    const Engine& engine;
    const int width, height, columns, rows;
    std::vector<std::uint8_t> pixels;
    int taken = 0;
};

// A screen over the home of a player, or a layout file as it stands.
static Shot unlistedShot(const std::string& name, const Options& options) {
    const std::string screen = name.substr(0, name.find(' '));
    if (!allScreens().has(screen) && !allScreens().tagOf(screen))
        return {name, [name](Session&, Scene& scene) {
                    scene.removeAllChildren();
                    scene.add(engine().layouts.load("ui/" + name));
                }};
    return {name, [name, options](Session& session, Scene&) {
                showHome(session, [&](Player& player, World& world) {
                    for (const std::string& words : options.player)
                        if (const std::string problem = changeByHand(player, world, words); !problem.empty())
                            Log::warn("{}", problem);
                });
                wait(1.2);  // the first heartbeat tells which festivals run
                session.panels.openByHand(name);
            }};
}

// Goes over the network, unless a shot has a server of its own in here, which knows no pages.
class EitherHttp : public ScriptedHttp {
public:
    explicit EitherHttp(Loop& loop) : ScriptedHttp(loop), network(loop) {}

    void send(HttpRequest request, Callback callback, Life life) override {
        if (server && !request.address.ends_with("/activity"))
            ScriptedHttp::send(std::move(request), std::move(callback), std::move(life));
        else
            network.send(std::move(request), std::move(callback), std::move(life));
    }

private:
    CurlHttp network;
};

int main(int count, char** arguments) {
    Options options;
    if (!options.read(count, arguments)) return 1;
    fs::create_directories(options.folder);

    std::vector<Shot> listed;
    for (const auto& feature :
         {engineShots(), shellShots(),    dialogShots(),  chatShots(),   cellShots(),    rewardShots(),
          loginShots(),  homeShots(),     climbShots(),   fightShots(),  gearShots(),    furnaceShots(),
          marketShots(), petShots(),      roleShots(),    visitShots(),  mineShots(),    guideShots(),
          partyShots(),  partyWarShots(), warWeekShots(), friendShots(), festivalShots()})
        listed.insert(listed.end(), feature.begin(), feature.end());
    std::vector<Shot> wanted;
    for (const std::string& name : options.names) {
        const auto known =
            std::find_if(listed.begin(), listed.end(), [&](const Shot& shot) { return shot.name == name; });
        wanted.push_back(known == listed.end() ? unlistedShot(name, options) : *known);
    }
    if (wanted.empty()) wanted = listed;

    const TemporaryFolder world;
    LocalServer server;
    const Result<std::string> address = server.start({.program = PROJECT_FOLDER, .folder = world.path});

    for (const int height : {960, 1138}) {
        Window window("shots", int(640 * options.scale), int(height * options.scale));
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
            tap(options.taps);
            Sheet sheet(engine, options.frames);
            const double first = options.after >= 0 ? options.after : options.frames > 1 ? 0 : shot.seconds;
            for (int i = 0, passed = 0; i < options.frames; ++i) {
                for (const int due = int((first + i * options.every) * 60 + 0.5); passed < due; ++passed)
                    engine.frame();
                engine.draw();
                sheet.take();
            }
            std::string file = shot.name;
            std::replace_if(
                file.begin(), file.end(), [](char c) { return c == '/' || c == ' '; }, '_');
            sheet.save(options.folder / (file + "-" + std::to_string(height) + ".png"));
        }
    }
}
