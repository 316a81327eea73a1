#pragma once

#include "engine/armature/armatures.hpp"
#include "engine/scene/node.hpp"

// A figure or an effect in motion. Its file must be registered with the engine's armatures when it is made.
//
// Each played movement reports its events in time order and then once that it is complete; a looping one does
// so at the end of each pass, one that is replaced or stopped reports nothing. A missing armature or movement
// still reports, on the next frame, one event without a name and the completion: whoever waits for them goes
// on.
//
// Children with z 0 or below are behind the figure, the others in front.
class Armature : public Node {
public:
    explicit Armature(const std::string& name);

    // From its beginning, also when it runs already.
    void play(const std::string& movement);
    void stop() { playing = false; }
    void pause() { paused = true; }
    void resume() { paused = false; }
    bool isPlaying() const { return playing; }
    const std::string& movement() const { return movementName; }
    bool hasMovement(std::string_view name) const { return data && data->movement(name); }

    // Handlers may be replaced while they run.
    void onEvent(std::function<void(const std::string& event)> handler) { eventHandler = std::move(handler); }
    void onComplete(std::function<void(const std::string& movement)> handler) {
        completeHandler = std::move(handler);
    }

    // Puts another armature's part of that name in place of this one's: a weapon into a hand.
    void wear(const std::string& part, const std::string& otherArmature);
    // All parts that both have: another head on the same shoulders, with its hair and hat.
    void wear(const std::string& otherArmature);

protected:
    Armature(const Armature&) = default;
    NodeRef copy() const override { return NodeRef(new Armature(*this)); }
    void onEnter() override { setAnimates(true); }
    void animate(double seconds) override;
    void build(Mesh& mesh) override;
    int frontZ() const override { return 1; }

private:
    // Parts that were exchanged for this figure alone.
    struct Worn {
        int part;
        PictureRef picture;
        Vec2 pivot;
    };
    struct Pose {
        Transform place;
        float opacity;
        std::array<float, 3> tint;
        PictureRef const* picture;
    };

    void report(float from, float to);
    void pose();

    ArmatureRef data;
    const ArmatureData::Movement* current = nullptr;
    std::string movementName;
    float frame = 0;
    bool playing = false;
    bool paused = false;
    std::uint32_t birth = 0;
    std::vector<Worn> worn;
    std::vector<Pose> poses;
    std::function<void(const std::string&)> eventHandler;
    std::function<void(const std::string&)> completeHandler;
};
