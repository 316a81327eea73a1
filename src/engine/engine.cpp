#include "engine/engine.hpp"

static Engine* current = nullptr;

Engine& engine() { return *current; }

Engine::Engine(const std::filesystem::path& program, const std::filesystem::path& writable, Screen screen,
               const Devices& devices)
    : screen(screen),
      files(program, writable),
      keys(files.writable),
      renderer(devices.renderer(this->screen)),
      sound(devices.sound(files)),
      http(devices.http(loop)),
      pictures(files, *renderer),
      fonts(files, pictures),
      armatures(files, pictures),
      layouts(files),
      director(stage),
      input(director) {
    current = this;
    fonts.setScale(screen.scale());
    loop.addStep([this](double seconds) { stage.runTimers(seconds); }, *this);
    loop.addStep([this](double seconds) { stage.runActions(seconds); }, *this);
    loop.addStep([this](double seconds) { stage.animate(seconds); }, *this);
    loop.addStep(
        [this](double seconds) {
            director.advanceFade(seconds);
            stage.endFrame();
        },
        *this);
    loop.schedule(
        10, [this](double) { keys.flush(); }, *this);
}

Engine::~Engine() { keys.flush(); }

void Engine::advance(double realSeconds) {
    loop.deliver();
    loop.advance(realSeconds);
    draw();
}

void Engine::frame() {
    loop.deliver();
    loop.frame();
}

void Engine::draw() {
    const bool changed = director.draw();
    renderer->draw(stage.drawList(), screen.size(), changed);
}

void Engine::resize(int deviceWidth, int deviceHeight) {
    screen.resize(deviceWidth, deviceHeight);
    fonts.setScale(screen.scale());
    director.rebuild();
}

void Engine::forgetFiles() {
    pictures.forget();
    fonts.forget();
    armatures.forget();
    layouts.forget();
    director.rebuild();
}
