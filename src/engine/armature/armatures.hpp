#pragma once

#include <array>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/files.hpp"
#include "engine/gfx/pictures.hpp"

// A set of pictures that move together, as its file describes it.
struct ArmatureData {
    enum class Easing : std::uint8_t { linear, in, out, smooth, back, step };
    struct Key {
        float frame;
        std::array<float, 3> value;
        Easing easing;
    };
    // One property of one part over time.
    enum class Property : std::uint8_t { position, rotation, scale, opacity, tint };
    struct Track {
        int part;
        Property property;
        std::vector<Key> keys;
    };
    struct PictureTrack {
        int part;
        std::vector<std::pair<float, PictureRef>> keys;
    };
    struct Event {
        float frame;
        std::string name;
    };
    struct Movement {
        std::string name;
        float frames = 0;
        bool loops = false;
        std::vector<Event> events;
        std::vector<Track> tracks;
        std::vector<PictureTrack> pictures;
    };
    struct Part {
        std::string name;
        PictureRef picture;
        int parent = -1;
        Vec2 pivot{0.5f, 0.5f};
        Vec2 position;
        Vec2 scale{1, 1};
        float rotation = 0, opacity = 1;
        int z = 0;
        bool light = false;
    };

    std::string name;
    std::vector<Part> parts;
    std::vector<int> drawOrder;
    std::vector<Movement> movements;

    const Movement* movement(std::string_view name) const;
    int part(std::string_view name) const;  // -1 when there is none
};
using ArmatureRef = std::shared_ptr<const ArmatureData>;

// The armatures whose files are registered. Living ones keep their data when the file is unregistered.
class Armatures {
public:
    Armatures(const Files& files, Pictures& pictures) : files(files), pictures(pictures) {}

    // The path as the game names it; its ending doesn't matter ("animation/ui/levelUp/levelUp.csb").
    void add(const std::string& path);
    void remove(const std::string& path);
    ArmatureRef find(const std::string& name) const;
    // After an update: living armatures keep what they have.
    void reload();

private:
    const Files& files;
    Pictures& pictures;
    std::unordered_map<std::string, ArmatureRef> registered;  // by path
};
