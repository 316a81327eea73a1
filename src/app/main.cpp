#include <cstdlib>
#include <filesystem>

#include "engine/platform/window.hpp"

namespace fs = std::filesystem;

// The folder that holds res/: beside the program or above it.
static fs::path programFolder(const char* program) {
    std::error_code error;
    for (fs::path folder = fs::canonical(program, error).parent_path(); folder.has_relative_path();
         folder = folder.parent_path())
        if (fs::is_directory(folder / "res", error)) return folder;
    return fs::current_path();
}

static fs::path writableFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME")) return fs::path(data) / "mistpeak";
    const char* home = std::getenv("HOME");
    return fs::path(home ? home : ".") / ".local/share/mistpeak";
}

int main(int, char** arguments) {
    Window window("Mistpeak");
    Engine engine(programFolder(arguments[0]), writableFolder(), window.screen(), window.devices());
    const auto scene = make<Scene>();
    scene->add(engine.layouts.load("ui/Demo.csb"));
    engine.director.replaceScene(scene);
    window.run(engine);
}
