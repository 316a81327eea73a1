#pragma once

#include <filesystem>

#include "engine/scene/director.hpp"
#include "server/world_fault.hpp"
#include "shell/alert.hpp"

// Stands in place of the game when the player's own world can't be opened: tells why, and where it lies. Then
// the program ends.
class ClosedWorld : public Scene {
public:
    ClosedWorld(WorldFault::Kind fault, const std::filesystem::path& folder);

protected:
    void onEnter() override;

private:
    const std::string text;
    Alert alert;
};
