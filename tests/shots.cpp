// shots DIR [NAME…]: writes a picture of each screen, at both heights.
#include <filesystem>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

#include "engine/platform/gl_renderer.hpp"
#include "engine/platform/window.hpp"
#include "support/temporary_folder.hpp"

namespace fs = std::filesystem;

static void save(const Engine& engine, const fs::path& path) {
    const auto pixels = static_cast<const GlRenderer&>(*engine.renderer).readPixels();
    const int width = int(engine.screen.deviceSize().width), height = int(engine.screen.deviceSize().height);
    stbi_write_png(path.c_str(), width, height, 4, pixels.data(), width * 4);
}

int main(int count, char** words) {
    if (count < 2) return 1;
    const fs::path target = words[1];
    fs::create_directories(target);
    for (const int height : {960, 1138}) {
        Window window("shots", 640, height);
        const TemporaryFolder own;
        Engine::Devices devices = window.devices();
        devices.sound = [](const Files&) { return std::make_unique<SilentSound>(); };
        Engine engine(PROJECT_FOLDER, own.path, window.screen(), devices);
        for (int i = 2; i < count; ++i) {
            const auto scene = make<Scene>();
            scene->add(engine.layouts.load(std::string("ui/") + words[i]));
            engine.director.replaceScene(scene);
            for (int frame = 0; frame < 30; ++frame) engine.frame();
            engine.draw();
            save(engine, target / (std::string(words[i]) + "-" + std::to_string(height) + ".png"));
        }
    }
}
