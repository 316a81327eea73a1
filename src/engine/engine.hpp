#pragma once

#include <memory>

#include "core/files.hpp"
#include "core/http.hpp"
#include "core/loop.hpp"
#include "core/stored_keys.hpp"
#include "engine/armature/armatures.hpp"
#include "engine/audio/sound.hpp"
#include "engine/bridge/mobile_bridge.hpp"
#include "engine/gfx/fonts.hpp"
#include "engine/gfx/pictures.hpp"
#include "engine/input/input.hpp"
#include "engine/scene/director.hpp"
#include "engine/screen.hpp"
#include "engine/ui/layouts.hpp"

// All that the screens stand on. There is one at a time; it outlives every session of the game.
class Engine : public Owner {
public:
    // What differs between a player's machine and a test.
    struct Devices {
        std::function<std::unique_ptr<Renderer>(const Screen&)> renderer;
        std::function<std::unique_ptr<Sound>(const Files&)> sound;
        std::function<std::unique_ptr<Http>(Loop&)> http;
        std::function<std::unique_ptr<MobileBridge>(Engine&)> bridge = {};  // else a desktop without a window
    };

    // `program` holds res/; `writable` is the program's own folder. `world` names the one that is played in,
    // if that is somebody else's: see worldFolder().
    Engine(const std::string& program, const std::string& writable, Screen screen, const Devices& devices,
           const std::string& world = "");
    ~Engine();

    // Runs the frames that are due and draws. Answers and input come between them, in this order: see
    // Window::run(). Like draw() it tells whether there is a new picture.
    bool advance(double realSeconds);
    // One frame with its answers, for tests and pictures.
    void frame();
    bool draw();
    // After the window lost its picture.
    void redraw();
    // After the graphics card lost everything, as phones do in the background.
    void restoreGraphics();
    void resize(int deviceWidth, int deviceHeight);
    // After an update: everything that came from files is read anew.
    void forgetFiles();

    Screen screen;
    const WritableFileUtils device;  // what all worlds have in common
    const Files files;
    StoredKeys deviceKeys;
    StoredKeys keys;  // of the world that is played
    Loop loop;

    const std::unique_ptr<Renderer> renderer;
    const std::unique_ptr<Sound> sound;
    const std::unique_ptr<Http> http;
    Pictures pictures;
    Fonts fonts;
    Armatures armatures;
    Layouts layouts;
    Stage stage;
    Director director;
    Input input;
    const std::unique_ptr<MobileBridge> bridge;

private:
    void keepKeys();
};

Engine& engine();
