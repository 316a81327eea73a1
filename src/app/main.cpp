#include <fmt/format.h>

#include <cstdlib>
#include <filesystem>
#include <string_view>

#include "app/app.hpp"
#include "core/log.hpp"
#include "core/string_utils.hpp"
#include "engine/platform/window.hpp"
#include "server/local_server.hpp"

namespace fs = std::filesystem;

struct Option {
    std::string_view name, help;
    std::function<void(Settings&, const std::string& value)> take;
};

static std::function<void(Settings&, const std::string&)> number(int Settings::*setting) {
    return [setting](Settings& settings, const std::string& value) {
        settings.*setting = int(StringUtils::number(value).value_or(settings.*setting));
    };
}

static const Option options[] = {
    {"--server=ADDRESS", "play on this server instead of one of your own",
     [](Settings& settings, const std::string& value) { settings.server = value; }},
    {"--login=NUMBER", "the kind of sign-in, 1 to 5", number(&Settings::LOGIN_TYPE)},
    {"--server-type=NUMBER", "whose addresses to use: 1 local, 2 Android, 3 iOS",
     number(&Settings::SERVER_TYPE)},
    {"--platform=NUMBER", "the sign-in channel", number(&Settings::PLATFORM)},
    {"--sdk", "sign in through the channel's software",
     [](Settings& settings, const std::string&) { settings.USE_SDK = true; }},
    {"--debug", "write more into the log and leave out the first-play guide",
     [](Settings& settings, const std::string&) { settings.debug = true; }},
};

// False when the program shall not go on.
static bool readOptions(int count, char** words, Settings& settings) {
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        const size_t sign = std::min(word.find('='), word.size());
        const auto known = std::find_if(std::begin(options), std::end(options), [&](const Option& option) {
            return option.name.substr(0, option.name.find('=')) == word.substr(0, sign);
        });
        if (known != std::end(options)) {
            known->take(settings, std::string(word.substr(std::min(sign + 1, word.size()))));
            continue;
        }
        for (const Option& option : options) fmt::print("  {:22}{}\n", option.name, option.help);
        return false;
    }
    return true;
}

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

int main(int count, char** words) {
    Settings settings;
    if (!readOptions(count, words, settings)) return 1;

    const fs::path program = programFolder(words[0]), own = writableFolder();
    LocalServer server;
    if (settings.server.empty()) {
        const Result<std::string> address = server.start({.program = program, .folder = own / "server"});
        if (address)
            settings.server = *address;
        else
            Log::warn("no server of one's own: {}", address.reason());
    }

    Window window("Mistpeak");
    Engine engine(program, own, window.screen(), window.devices());
    App app(std::move(settings));
    app.start();
    window.run(engine);
}
