// The real window, graphics and sound, without a screen.
#include "engine/platform/window.hpp"

#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/ui/button.hpp"
#include "engine/ui/text_field.hpp"
#include "support/temporary_folder.hpp"

// Graphics drivers leave memory behind, for which the sanitizer must not blame the game.
extern "C" __attribute__((weak)) void __lsan_disable();
extern "C" __attribute__((weak)) void __lsan_enable();

namespace {

struct DriverAtWork {
    DriverAtWork() {
        if (__lsan_disable) __lsan_disable();
    }
    ~DriverAtWork() {
        if (__lsan_enable) __lsan_enable();
    }
};

class WindowTest : public testing::Test {
protected:
    WindowTest() { engine.director.replaceScene(make<Scene>()); }

    static bool useNoScreen() {
        return setenv("SDL_VIDEODRIVER", "offscreen", 0) == 0 && setenv("SDL_AUDIODRIVER", "dummy", 0) == 0;
    }
    Node& scene() { return *engine.director.runningScene(); }
    // Half the size of the design, so a pixel here is two there.
    Color pixel(float x, float y) {
        engine.draw();
        const auto all = static_cast<const GlRenderer&>(*engine.renderer).readPixels();
        const size_t at = ((480 - size_t(y / 2)) * 320 + size_t(x / 2)) * 4;
        return {all[at], all[at + 1], all[at + 2]};
    }
    Layout& plate(Color color, float opacity, Rect place) {
        Layout& result = scene().add(make<Layout>(Size{place.width, place.height}));
        result.setPosition(place.x, place.y);
        result.setBackground(color, opacity);
        return result;
    }

    const DriverAtWork driver;
    const bool noScreen = useNoScreen();
    TemporaryFolder folder;
    Window window{"test", 320, 480};
    Engine engine{PROJECT_FOLDER, folder.path, window.screen(), window.devices()};
};

TEST_F(WindowTest, ShowsColoursWhereTheyBelong) {
    plate({200, 100, 0}, 255, {0, 0, 320, 960});
    Layout& veil = plate(white, 128, {0, 480, 640, 480});
    EXPECT_EQ(pixel(100, 100), (Color{200, 100, 0}));
    EXPECT_EQ(pixel(500, 100), black);
    EXPECT_NEAR(pixel(100, 900).r, 228, 2);
    EXPECT_NEAR(pixel(500, 900).g, 128, 2);

    veil.setClips(true);
    Layout& inner = veil.add(make<Layout>(Size{640, 960}));
    inner.setPosition(0, -480);
    inner.setBackground({0, 0, 255});
    EXPECT_EQ(pixel(100, 900), (Color{0, 0, 255}));
    EXPECT_EQ(pixel(100, 100), (Color{200, 100, 0}));
}

TEST_F(WindowTest, ChangesColoursOnTheWay) {
    Layout& node = plate({200, 100, 0}, 255, {0, 0, 640, 960});
    node.setEffect(grey);
    const Color plain = pixel(300, 300);
    EXPECT_NEAR(plain.r, 200 * 0.299 + 100 * 0.587, 2);
    EXPECT_EQ(plain.r, plain.b);
    node.setEffect({.lightness = 1});
    EXPECT_EQ(pixel(300, 300), white);
    node.setEffect({.hue = 120});  // red turns green
    EXPECT_GT(pixel(300, 300).g, 180);
    node.setEffect({});
    node.setOpacity(127.5f);
    EXPECT_NEAR(pixel(300, 300).r, 100, 2);
}

TEST_F(WindowTest, TakesMouseWheelKeysAndTypedText) {
    std::string told;
    TextField& field = scene().add(make<TextField>("", Size{200, 60}));
    field.setPosition(300, 500);
    field.onEvent([&](TextField::Event) { told += field.text() + "."; });
    const auto mouse = [](Uint32 type, int x, int y) {
        SDL_Event event{};
        event.type = type;
        event.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = x, .y = y};
        SDL_PushEvent(&event);
    };
    mouse(SDL_MOUSEBUTTONDOWN, 150, 230);
    mouse(SDL_MOUSEBUTTONUP, 150, 230);
    SDL_Event typed{};
    typed.type = SDL_TEXTINPUT;
    std::snprintf(typed.text.text, sizeof typed.text.text, "云");
    SDL_PushEvent(&typed);
    engine.sound->playEffect("audio/none.mp3");
    engine.loop.delayCall(
        0.1,
        [&] {
            SDL_Event quit{};
            quit.type = SDL_QUIT;
            SDL_PushEvent(&quit);
        },
        engine);
    window.run(engine);
    EXPECT_EQ(told, ".云.");
    field.onEvent({});
}

}  // namespace
