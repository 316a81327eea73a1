#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>

#include "data/game_const.hpp"
#include "engine/armature/armature.hpp"

// The animation files that the screens have opened. They are released together, when a heavy scene ends or
// the player signs out; figures that still move keep what they need.
class ArmatureManager {
public:
    void loadHomeArmature(std::string_view path);
    void destoryHomeArmature();

    // Opens the file if need be and makes its figure.
    std::shared_ptr<Armature> create(const GameConst::Animation& animation);

    // Plays a movement once; then the armature leaves its parent and the callback runs.
    static void playAndRemove(Armature& armature, const std::string& movement,
                              std::function<void()> callback = {});

private:
    std::set<std::string, std::less<>> assetsTable;
};
