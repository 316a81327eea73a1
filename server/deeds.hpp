#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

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
    // Somebody has asked a resident for it: he does it within a minute, if he has time.
    void soon(World& world, const Player& resident, const std::string& name);
    // Lets the residents live through the hours since the last call; after a longer pause, through its first
    // day.
    void passTime(World& world);
    // The hour that they live through just now.
    Seconds hour() const { return living; }

private:
    struct Promise {
        std::string playerId, deed;
        Seconds time;
    };

    void keepPromises(World& world);
    void live(World& world, Seconds hour);
    void act(World& world, const std::string& playerId, const std::string& name) const;

    std::map<std::string, Deed> deeds;
    std::vector<Promise> promises;
    Seconds living = 0;
};
