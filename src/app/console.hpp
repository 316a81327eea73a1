#pragma once

#include <functional>
#include <string>

#include "core/owner.hpp"

class Session;

// What a developer types into the terminal while the game runs with --debug:
//
//     open FamUI       any screen of screens.cpp, by its class or its door, with what that names
//     level 30         everything else changes the player, in a world of one's own only
//
// Lines wait until the player is in the game.
class Console : public Owner {
public:
    // Changes the player and tells what was wrong.
    using Change = std::function<std::string(const std::string& playerId, const std::string& words)>;

    // Without `change` the world is somebody else's.
    explicit Console(Change change);

private:
    void readLines();
    void run(Session& session, const std::string& line);

    const Change change;
    std::string typed;
    bool ended = false;
};
