#include "app/old_files.hpp"

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>

#include "core/http.hpp"
#include "core/json.hpp"
#include "core/stored_keys.hpp"
#include "data/player_files.hpp"

namespace fs = std::filesystem;

// The heroes of all worlds stood in one list, whoever played last at its end. Gives each world its own, and
// tells their addresses.
static std::vector<std::string> sortHeroes(const std::string& folder, const WritableFileUtils& files) {
    constexpr std::string_view file = "character.data";
    const Json all = parseJson(files.readFile(file));
    std::vector<std::string> worlds;
    std::map<std::string, Json> heroes = {{"", Json::array()}};
    for (const Json& hero : all.is_array() ? all : Json::array()) {
        worlds.push_back(readText(hero, "world"));
        heroes.try_emplace(worldName(worlds.back()), Json::array()).first->second.push_back(hero);
    }
    for (const auto& [world, list] : heroes)
        WritableFileUtils(worldFolder(folder, world)).saveFile(file, writeJson(list));
    return worlds;
}

// They were signed in with the secret of the player's own world, and need it further on.
static void copySecret(StoredKeys& keys, const std::string& host) {
    if (!keys.getString("accountSecret@" + host).empty()) return;
    for (const std::string key : {"account", "accountSecret"})
        keys.setString(key + "@" + host, keys.getString(key));
}

// The rest was the last player's.
static void moveFiles(const std::string& from, const std::string& to) {
    std::error_code error;
    for (const std::string_view name : PlayerFiles::ofOnePlayer)
        fs::rename(fs::path(from) / name, fs::path(to) / name, error);
}

void sortOldFiles(const std::string& folder) {
    std::error_code error;
    if (fs::exists(folder + "/worlds", error)) return;
    const WritableFileUtils files(folder);
    const std::vector<std::string> worlds = sortHeroes(folder, files);
    fs::create_directory(folder + "/worlds", error);

    StoredKeys keys(files);
    for (const std::string& world : worlds)
        if (!world.empty()) copySecret(keys, hostOf(world));
    const std::string last = worlds.empty() ? "" : worldName(worlds.back());
    const std::string playerId = keys.getString("playerId");
    if (!last.empty()) {
        moveFiles(folder, worldFolder(folder, last));
        keys.setString("playerId", "");
        keys.setString("beatHeartOldTime", "0");
        for (const char* key : {"guideStep", "version"}) keys.setInteger(key, 0);
    }
    keys.flush();
    StoredKeys theirs(files, last);
    theirs.setString("playerId", playerId);
    theirs.flush();
    // They may show somebody of another world, and can be fetched again.
    for (const std::string_view name : {"avatar", "warData"}) files.deleteFolder(name);
}
