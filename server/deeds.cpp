#include "server/deeds.hpp"

#include <fmt/chrono.h>

#include <algorithm>

#include "core/log.hpp"
#include "server/refusal.hpp"
#include "server/residents.hpp"
#include "server/server_tables.hpp"

void Deeds::soon(World& world, const Player& resident, const std::string& name) {
    constexpr int quickest = 5, slowest = 50;
    const bool isAsked = std::any_of(promises.begin(), promises.end(), [&](const Promise& promise) {
        return promise.playerId == resident.data.playerId && promise.deed == name;
    });
    if (isAsked || world.random.between(1, 3) == 1) return;
    promises.push_back({resident.data.playerId, name, world.now() + world.random.between(quickest, slowest)});
}

void Deeds::passTime(World& world) {
    keepPromises(world);
    constexpr Seconds hour = 3600, mostHours = 24;
    const Seconds present = world.now() / hour, last = world.store.number("deeds");
    if (present == last) return;
    world.store.setNumber("deeds", present);
    if (last == 0) return;  // the world is new
    for (Seconds each = last + 1; each <= std::min(last + mostHours, present); ++each)
        live(world, each * hour);
}

void Deeds::keepPromises(World& world) {
    const auto due = std::stable_partition(
        promises.begin(), promises.end(), [&](const Promise& promise) { return promise.time > world.now(); });
    const std::vector<Promise> kept(due, promises.end());
    promises.erase(due, promises.end());
    for (const Promise& promise : kept) act(world, promise.playerId, promise.deed);
}

void Deeds::live(World& world, Seconds hour) {
    living = hour;
    const int onClock = fmt::localtime(std::time_t(hour)).tm_hour;
    for (const DeedRow* row : world.rules.deed.all()) {
        if (row->hour != onClock || !deeds.contains(row->deed)) continue;
        for (const ResidentRow* resident : world.rules.resident.all())
            if (world.random.between(1, 100) <= row->chance) act(world, residentId(*resident), row->deed);
    }
}

void Deeds::act(World& world, const std::string& playerId, const std::string& name) const {
    try {
        deeds.at(name)(world.player(playerId), world);
        world.commit();
    } catch (const Refusal&) {
        world.rollback();
    } catch (const std::exception& error) {
        world.rollback();
        Log::warn("deed {} failed: {}", name, error.what());
    }
}
