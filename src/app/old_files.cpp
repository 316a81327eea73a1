#include "app/old_files.hpp"

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>

#include "core/json.hpp"
#include "core/stored_keys.hpp"
#include "data/player_files.hpp"

namespace fs = std::filesystem;

void sortOldFiles(const std::string& folder) {
    std::error_code error;
    if (fs::exists(folder + "/worlds", error)) return;
    const WritableFileUtils files(folder);
    constexpr std::string_view heroFile = "character.data";
    std::map<std::string, Json> heroes = {{"", Json::array()}};
    std::string last;  // the world that was played in
    if (const Json all = parseJson(files.readFile(heroFile)); all.is_array())
        for (const Json& hero : all) {
            last = worldName(readText(hero, "world"));
            heroes.try_emplace(last, Json::array()).first->second.push_back(hero);
        }
    fs::create_directory(folder + "/worlds", error);
    for (const auto& [world, list] : heroes)
        WritableFileUtils(worldFolder(folder, world)).saveFile(heroFile, writeJson(list));
    if (heroes.size() == 1) return;

    // Can be fetched again.
    for (const std::string_view name : {"avatar", "warData"}) files.deleteFolder(name);
    if (last.empty()) return;

    for (const std::string_view name : PlayerFiles::ofOnePlayer)
        fs::rename(fs::path(folder) / name, fs::path(worldFolder(folder, last)) / name, error);
    StoredKeys own(files);
    const std::string playerId = own.getString("playerId");
    own.setString("playerId", "");
    own.setString("beatHeartOldTime", "0");
    for (const char* key : {"guideStep", "version"}) own.setInteger(key, 0);
    own.flush();
    StoredKeys theirs(files, last);
    theirs.setString("playerId", playerId);
    theirs.flush();
}
