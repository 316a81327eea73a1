#include "engine/platform/window.hpp"

#include <SDL2/SDL.h>

#include <stdexcept>

#include "core/log.hpp"

struct Window::Handles {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool touching = false;
};

Window::Window(const std::string& title, int width, int height) : handles(std::make_unique<Handles>()) {
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "1");
    if (SDL_Init(SDL_INIT_VIDEO) != 0) throw std::runtime_error(std::string("no screen: ") + SDL_GetError());
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    if (width == 0) {
        width = 640;
        SDL_Rect room{0, 0, 0, 0};
        const bool tall =
            SDL_GetDisplayUsableBounds(0, &room) == 0 && room.h >= 1138 + 40;  // and the title bar
        height = tall ? 1138 : 960;
    }
    handles->window =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                         SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (handles->window) handles->context = SDL_GL_CreateContext(handles->window);
    if (!handles->context) throw std::runtime_error(std::string("no OpenGL ES 2 window: ") + SDL_GetError());
    SDL_GL_SetSwapInterval(1);
    SDL_StopTextInput();
}

Window::~Window() {
    SDL_GL_DeleteContext(handles->context);
    SDL_DestroyWindow(handles->window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Screen Window::screen() const {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(handles->window, &width, &height);
    return {width, height};
}

std::unique_ptr<Renderer> Window::makeRenderer(const Screen& screen) const {
    return std::make_unique<GlRenderer>(screen);
}

void Window::present() { SDL_GL_SwapWindow(handles->window); }

void Window::run(Engine& engine) {
    engine.input.onKeyboard = [](bool open) { open ? SDL_StartTextInput() : SDL_StopTextInput(); };
    std::uint64_t last = SDL_GetPerformanceCounter();
    while (!engine.director.hasEnded()) {
        handleEvents(engine);
        const std::uint64_t now = SDL_GetPerformanceCounter();
        engine.advance(double(now - last) / double(SDL_GetPerformanceFrequency()));
        last = now;
        present();
        // Where the screen doesn't make the program wait, it need not run faster than the game.
        const double spent =
            double(SDL_GetPerformanceCounter() - now) / double(SDL_GetPerformanceFrequency());
        if (spent < Loop::frameTime / 2) SDL_Delay(Uint32((Loop::frameTime / 2 - spent) * 1000));
    }
    engine.input.onKeyboard = nullptr;
}

void Window::handleEvents(Engine& engine) {
    int width = 1, height = 1;
    SDL_GetWindowSize(handles->window, &width, &height);
    const Size device = engine.screen.deviceSize();
    const auto place = [&](int x, int y) {
        return engine.screen.toDesign(
            {float(x) * device.width / float(width), float(y) * device.height / float(height)});
    };
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
        case SDL_QUIT: engine.director.end(); break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                int pixelsWide = 0, pixelsHigh = 0;
                SDL_GL_GetDrawableSize(handles->window, &pixelsWide, &pixelsHigh);
                if (pixelsWide > 0 && pixelsHigh > 0) engine.resize(pixelsWide, pixelsHigh);
            }
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button != SDL_BUTTON_LEFT) break;
            handles->touching = true;
            SDL_CaptureMouse(SDL_TRUE);
            engine.input.touch(Touch::began, place(event.button.x, event.button.y));
            break;
        case SDL_MOUSEMOTION:
            if (handles->touching) engine.input.touch(Touch::moved, place(event.motion.x, event.motion.y));
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button != SDL_BUTTON_LEFT) break;
            handles->touching = false;
            SDL_CaptureMouse(SDL_FALSE);
            engine.input.touch(Touch::ended, place(event.button.x, event.button.y));
            break;
        case SDL_TEXTINPUT: engine.input.type(event.text.text); break;
        case SDL_TEXTEDITING: engine.input.compose(event.edit.text); break;
        case SDL_KEYDOWN: {
            constexpr std::pair<SDL_Keycode, TextInput::Key> keys[] = {
                {SDLK_LEFT, TextInput::Key::left},           {SDLK_RIGHT, TextInput::Key::right},
                {SDLK_HOME, TextInput::Key::home},           {SDLK_END, TextInput::Key::end},
                {SDLK_BACKSPACE, TextInput::Key::backspace}, {SDLK_DELETE, TextInput::Key::remove},
                {SDLK_RETURN, TextInput::Key::enter},        {SDLK_KP_ENTER, TextInput::Key::enter}};
            for (const auto& [code, key] : keys)
                if (event.key.keysym.sym == code) engine.input.press(key);
            if (event.key.keysym.sym == SDLK_v && (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0)
                if (char* text = SDL_GetClipboardText()) {
                    engine.input.type(text);
                    SDL_free(text);
                }
            break;
        }
        case SDL_KEYUP:
            if (event.key.keysym.sym == SDLK_ESCAPE || event.key.keysym.sym == SDLK_AC_BACK)
                engine.input.backKey();
            break;
        default: break;
        }
    }
}
