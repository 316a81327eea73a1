#include "engine/armature/armature.hpp"

#include <cmath>
#include <numbers>

#include "core/log.hpp"
#include "engine/engine.hpp"

using Data = ArmatureData;

Armature::Armature(const std::string& name) : data(engine().armatures.find(name)) {
    this->name = name;
    if (!data) Log::warnOnce("armature {}: not registered", name);
}

void Armature::play(const std::string& name) {
    movementName = name;
    current = data ? data->movement(name) : nullptr;
    if (data && !current) Log::warnOnce("armature {}: no movement {}", data->name, name);
    frame = 0;
    playing = true;
    paused = false;
    birth = engine().loop.birth();
    invalidate();
}

void Armature::wear(const std::string& part, const std::string& otherArmature) {
    const ArmatureRef other = engine().armatures.find(otherArmature);
    const int own = data ? data->part(part) : -1, its = other ? other->part(part) : -1;
    if (own < 0 || its < 0) return Log::warnOnce("armature {}: no part {} to wear", otherArmature, part);
    std::erase_if(worn, [own](const Worn& old) { return old.part == own; });
    const Data::Part& from = other->parts[size_t(its)];
    worn.push_back({own, from.picture, from.pivot});
    invalidate();
}

void Armature::wear(const std::string& otherArmature) {
    const ArmatureRef other = engine().armatures.find(otherArmature);
    if (!data || !other) return Log::warnOnce("armature {}: nothing to wear", otherArmature);
    for (const Data::Part& part : other->parts)
        if (data->part(part.name) >= 0) wear(part.name, otherArmature);
}

void Armature::animate(double seconds) {
    if (!playing || paused || birth == engine().loop.frameNumber()) return;
    if (!current) {
        playing = false;
        const std::string name = movementName;
        if (const auto handler = eventHandler) handler("");
        if (movementName == name && !playing)
            if (const auto handler = completeHandler) handler(name);
        return;
    }
    const Data::Movement* const played = current;
    const std::uint32_t started = birth;
    const float before = frame;
    frame += float(seconds * 60);
    invalidate();
    const bool over = frame + 0.001f >= played->frames;
    report(before, over ? played->frames : frame);
    if (!over || birth != started || current != played || !playing) return;
    if (played->loops && played->frames > 0)
        frame = std::max(0.f, frame - played->frames);
    else {
        frame = played->frames;
        playing = false;
    }
    if (const auto handler = completeHandler) {
        const std::string name = movementName;
        handler(name);
    }
}

// Tells the events after one frame up to another; those of frame 0 belong to the first step.
void Armature::report(float from, float to) {
    const Data::Movement* const played = current;
    const ArmatureRef keep = data;
    const std::uint32_t started = birth;
    for (const Data::Event& event : played->events) {
        const bool due = event.frame <= to && (event.frame > from || (from == 0 && event.frame <= 0));
        if (!due) continue;
        if (const auto handler = eventHandler) handler(event.name);
        if (birth != started || current != played || !playing) return;
    }
}

static float easedKey(Data::Easing easing, float t) {
    switch (easing) {
    case Data::Easing::linear: return t;
    case Data::Easing::in: return t * t;
    case Data::Easing::out: return 1 - (1 - t) * (1 - t);
    case Data::Easing::smooth: return (1 - std::cos(t * std::numbers::pi_v<float>)) / 2;
    case Data::Easing::back: return 1 + 2.7f * std::pow(t - 1, 3.f) + 1.7f * std::pow(t - 1, 2.f);
    case Data::Easing::step: return t < 1 ? 0 : 1;
    }
    return t;
}

static std::array<float, 3> valueAt(const std::vector<Data::Key>& keys, float frame) {
    const auto next = std::upper_bound(keys.begin(), keys.end(), frame,
                                       [](float at, const Data::Key& key) { return at < key.frame; });
    if (next == keys.begin()) return keys.front().value;
    const Data::Key& last = *std::prev(next);
    if (next == keys.end()) return last.value;
    const float t = easedKey(next->easing, (frame - last.frame) / (next->frame - last.frame));
    std::array<float, 3> value{};
    for (size_t i = 0; i < 3; ++i) value[i] = last.value[i] + (next->value[i] - last.value[i]) * t;
    return value;
}

// Works out where each part stands at the present frame.
void Armature::pose() {
    struct Placed {
        Vec2 position, scale;
        float rotation, opacity;
        std::array<float, 3> tint;
    };
    thread_local std::vector<Placed> placed;  // kept, so that a frame allocates nothing
    placed.clear();
    poses.resize(data->parts.size());
    for (size_t i = 0; i < data->parts.size(); ++i) {
        const Data::Part& part = data->parts[i];
        placed.push_back({part.position, part.scale, part.rotation, part.opacity, {1, 1, 1}});
        poses[i].picture = &part.picture;
    }
    if (current) {
        for (const Data::Track& track : current->tracks) {
            const auto value = valueAt(track.keys, frame);
            Placed& part = placed[size_t(track.part)];
            switch (track.property) {
            case Data::Property::position: part.position = {value[0], value[1]}; break;
            case Data::Property::rotation: part.rotation = value[0]; break;
            case Data::Property::scale: part.scale = {value[0], value[1]}; break;
            case Data::Property::opacity: part.opacity = value[0]; break;
            case Data::Property::tint: part.tint = value; break;
            }
        }
        for (const Data::PictureTrack& track : current->pictures) {
            const PictureRef* picture = &track.keys.front().second;
            for (const auto& [start, shown] : track.keys)
                if (start <= frame) picture = &shown;
            poses[size_t(track.part)].picture = picture;
        }
    }
    for (size_t i = 0; i < placed.size(); ++i) {
        const Placed& part = placed[i];
        const float angle = -part.rotation * std::numbers::pi_v<float> / 180;
        const float sine = part.rotation == 0 ? 0 : std::sin(angle),
                    cosine = part.rotation == 0 ? 1 : std::cos(angle);
        poses[i].place = {cosine * part.scale.x, sine * part.scale.x, -sine * part.scale.y,
                          cosine * part.scale.y, part.position.x,     part.position.y};
        poses[i].opacity = std::clamp(part.opacity, 0.f, 1.f);
        poses[i].tint = part.tint;
        if (const int parent = data->parts[i].parent; parent >= 0) {
            const Pose& above = poses[size_t(parent)];
            poses[i].place = above.place * poses[i].place;
            poses[i].opacity *= above.opacity;
            for (size_t c = 0; c < 3; ++c) poses[i].tint[c] *= above.tint[c];
        }
    }
}

void Armature::build(Mesh& mesh) {
    if (!data) return;
    pose();
    for (const int index : data->drawOrder) {
        const Pose& posed = poses[size_t(index)];
        const Picture* picture = posed.picture->get();
        Vec2 pivot = data->parts[size_t(index)].pivot;
        for (const Worn& other : worn)
            if (other.part == index) {
                picture = other.picture.get();
                pivot = other.pivot;
            }
        const Region* const found =
            picture && posed.opacity > 0 ? engine().pictures.regionOf(*picture) : nullptr;
        if (!found) continue;
        const Region& region = *found;
        const auto shade = [&](size_t c) {
            return std::uint8_t(std::clamp(posed.tint[c], 0.f, 1.f) * 255 + 0.5f);
        };
        const auto alpha = std::uint8_t(posed.opacity * 255 + 0.5f);
        const float left = -pivot.x * picture->size.width, bottom = -pivot.y * picture->size.height;
        const float right = left + picture->size.width, top = bottom + picture->size.height;
        const auto corner = [&](float x, float y, float u, float v) {
            const Vec2 at = posed.place.apply({x, y});
            return Vertex{at.x, at.y, u, v, shade(0), shade(1), shade(2), alpha};
        };
        mesh.add(
            region.texture,
            Quad{{corner(left, bottom, region.u0, region.v1), corner(right, bottom, region.u1, region.v1),
                  corner(left, top, region.u0, region.v0), corner(right, top, region.u1, region.v0)}},
            data->parts[size_t(index)].light);
    }
}
