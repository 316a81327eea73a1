#include "core/stored_keys.hpp"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "core/json.hpp"

constexpr std::string_view fileName = "keys.json";

StoredKeys::StoredKeys(const WritableFileUtils& files) : files(files) {
    const Json stored = parseJson(files.readFile(fileName));
    if (!stored.is_object()) return;
    for (const auto& [key, value] : stored.items()) {
        if (value.is_boolean())
            values[key] = value.get<bool>();
        else if (value.is_number())
            values[key] = readInt(value);
        else if (value.is_string())
            values[key] = value.get<std::string>();
    }
}

template <class Value, class Values>
static Value valueOr(const Values& values, const std::string& key, const Value& standIn) {
    const auto found = values.find(key);
    const Value* value = found == values.end() ? nullptr : std::get_if<Value>(&found->second);
    return value ? *value : standIn;
}

int StoredKeys::getInteger(const std::string& key, int standIn) const {
    return valueOr(values, key, standIn);
}

std::string StoredKeys::getString(const std::string& key, const std::string& standIn) const {
    return valueOr(values, key, standIn);
}

bool StoredKeys::getBool(const std::string& key, bool standIn) const { return valueOr(values, key, standIn); }

void StoredKeys::set(const std::string& key, Value value) {
    const auto stored = values.find(key);
    if (stored != values.end() && stored->second == value) return;
    values[key] = std::move(value);
    changed = true;
}

void StoredKeys::flush() {
    if (!changed) return;
    Json all = Json::object();
    for (const auto& entry : values) std::visit([&](const auto& v) { all[entry.first] = v; }, entry.second);
    files.saveFile(fileName, writeJson(all));
    std::error_code error;  // the account's secret is the player's alone
    if (const auto path = files.path(fileName))
        std::filesystem::permissions(
            *path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, error);
    changed = false;
}
