#include "engine/armature/armatures.hpp"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <numeric>
#include <utility>

#include "core/json.hpp"
#include "core/log.hpp"
#include "core/result.hpp"

const ArmatureData::Movement* ArmatureData::movement(std::string_view wanted) const {
    const auto found =
        std::find_if(movements.begin(), movements.end(), [&](const auto& m) { return m.name == wanted; });
    return found == movements.end() ? nullptr : &*found;
}

int ArmatureData::part(std::string_view wanted) const {
    const auto found =
        std::find_if(parts.begin(), parts.end(), [&](const auto& p) { return p.name == wanted; });
    return found == parts.end() ? -1 : int(found - parts.begin());
}

static Vec2 readVec(const Json& json, Vec2 standIn) {
    if (!json.is_array() || json.size() < 2) return standIn;
    return {float(readNumber(json[0])), float(readNumber(json[1]))};
}

static ArmatureData::Easing readEasing(const Json& json) {
    constexpr std::string_view names[] = {"", "in", "out", "smooth", "back", "step"};
    const auto* text = json.get_ptr<const std::string*>();
    const auto found = text ? std::find(std::begin(names), std::end(names), *text) : std::begin(names);
    return found == std::end(names) ? ArmatureData::Easing::linear
                                    : ArmatureData::Easing(found - std::begin(names));
}

static void readTracks(const Json& json, int part, ArmatureData::Movement& movement, Pictures& pictures) {
    constexpr struct {
        const char* name;
        ArmatureData::Property property;
        size_t values;
    } properties[] = {{"position", ArmatureData::Property::position, 2},
                      {"rotation", ArmatureData::Property::rotation, 1},
                      {"scale", ArmatureData::Property::scale, 2},
                      {"opacity", ArmatureData::Property::opacity, 1},
                      {"tint", ArmatureData::Property::tint, 3}};
    for (const auto& [name, property, values] : properties) {
        const Json& keys = member(json, name);
        if (!keys.is_array() || keys.empty()) continue;
        ArmatureData::Track track{part, property, {}};
        for (const Json& key : keys) {
            if (!key.is_array() || key.size() <= values) continue;
            ArmatureData::Key read{float(readNumber(key[0])), {}, ArmatureData::Easing::linear};
            for (size_t i = 0; i < values; ++i) read.value[i] = float(readNumber(key[i + 1]));
            if (key.size() > values + 1) read.easing = readEasing(key[values + 1]);
            track.keys.push_back(read);
        }
        if (!track.keys.empty()) movement.tracks.push_back(std::move(track));
    }
    const Json& changes = member(json, "picture");
    if (!changes.is_array() || changes.empty()) return;
    ArmatureData::PictureTrack track{part, {}};
    for (const Json& key : changes)
        if (key.is_array() && key.size() > 1)
            track.keys.emplace_back(float(readNumber(key[0])), pictures.get(readText(key[1])));
    if (!track.keys.empty()) movement.pictures.push_back(std::move(track));
}

static Result<ArmatureData> readArmature(const std::string& text, Pictures& pictures) {
    const Json json = parseJson(text);
    if (!member(json, "parts").is_array() || !member(json, "movements").is_array())
        return Failure{"no armature"};
    ArmatureData data;
    data.name = readText(json, "name");
    for (const Json& entry : json["parts"]) {
        ArmatureData::Part part;
        part.name = readText(entry, "name");
        part.picture = pictures.get(readText(entry, "picture"));
        if (const Json& parent = member(entry, "parent"); !parent.is_null()) {
            part.parent = data.part(readText(parent));
            if (part.parent < 0) return Failure{"part " + part.name + " stands before its parent"};
        }
        part.pivot = readVec(member(entry, "pivot"), part.pivot);
        part.position = readVec(member(entry, "position"), part.position);
        part.scale = readVec(member(entry, "scale"), part.scale);
        part.rotation = float(readNumber(entry, "rotation", 0));
        part.opacity = float(readNumber(entry, "opacity", 1));
        part.z = readInt(entry, "z");
        part.light = readText(entry, "blend") == "add";
        data.parts.push_back(std::move(part));
    }
    data.drawOrder.resize(data.parts.size());
    std::iota(data.drawOrder.begin(), data.drawOrder.end(), 0);
    std::stable_sort(data.drawOrder.begin(), data.drawOrder.end(), [&](int one, int other) {
        return data.parts[size_t(one)].z < data.parts[size_t(other)].z;
    });

    for (const Json& entry : json["movements"]) {
        ArmatureData::Movement movement;
        movement.name = readText(entry, "name");
        movement.frames = float(readNumber(entry, "frames"));
        movement.loops = readBool(member(entry, "loop"));
        if (const Json& events = member(entry, "events"); events.is_array())
            for (const Json& event : events)
                if (event.is_array() && event.size() > 1)  // one after the end would never be told
                    movement.events.push_back(
                        {std::min(float(readNumber(event[0])), movement.frames), readText(event[1])});
        std::stable_sort(movement.events.begin(), movement.events.end(),
                         [](const auto& one, const auto& other) { return one.frame < other.frame; });
        if (const Json& tracks = member(entry, "tracks"); tracks.is_array())
            for (const Json& track : tracks)
                if (const int part = data.part(readText(track, "part")); part >= 0)
                    readTracks(track, part, movement, pictures);
        data.movements.push_back(std::move(movement));
    }
    return data;
}

static std::string jsonPath(const std::string& path) {
    const size_t name = path.rfind('/') + 1;
    return path.substr(0, std::max(path.find('.', name), name)) + ".json";
}

void Armatures::add(const std::string& path) {
    const std::string file = jsonPath(path);
    if (registered.contains(file)) return;
    const auto text = files.read(file);
    if (!text) return Log::warnOnce("armature {}: no such file", file);
    auto data = readArmature(*text, pictures);
    if (!data) return Log::warnOnce("armature {}: {}", file, data.reason());
    registered[file] = std::make_shared<ArmatureData>(std::move(*data));
}

void Armatures::reload() {
    const auto before = std::exchange(registered, {});
    for (const auto& [path, data] : before) add(path);
}

void Armatures::remove(const std::string& path) { registered.erase(jsonPath(path)); }

ArmatureRef Armatures::find(const std::string& name) const {
    for (const auto& [path, data] : registered)
        if (data->name == name) return data;
    return nullptr;
}
