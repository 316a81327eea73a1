#pragma once

#include <functional>
#include <map>
#include <string>

#include "server/world.hpp"

// What residents do by themselves. "deed.tsv" says at which hour and how often; how it is done is said by the
// feature that it belongs to:
//
//     commands.deeds.on("like", [](Player& resident, World& world) { … });
//
// Each is like a command of the resident: what is refused leaves nothing behind.
class Deeds {
public:
    using Deed = std::function<void(Player& resident, World& world)>;

    void on(const std::string& name, Deed deed) { deeds[name] = std::move(deed); }
    // Lets the residents live through the hours since the last call; after a longer pause, through a day.
    void passTime(World& world) const;

private:
    void live(World& world, int hour) const;

    std::map<std::string, Deed> deeds;
};
