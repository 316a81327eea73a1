#include "server/deeds.hpp"

#include <fmt/chrono.h>

#include <algorithm>

#include "core/log.hpp"
#include "net/error_code.hpp"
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

bool Deeds::passTime(World& world) {
    const auto promise = std::find_if(promises.begin(), promises.end(),
                                      [&](const Promise& one) { return one.time <= world.now(); });
    if (promise != promises.end()) {
        const Promise next = std::move(*promise);
        promises.erase(promise);
        act(world, next.playerId, next.deed);
        return true;
    }
    if (due.empty()) plan(world);
    if (due.empty()) return false;
    const Promise next = std::move(due.front());
    due.pop_front();
    living = next.time;
    // After a longer pause it is news of the last day all the same.
    const World::Past then(world, std::min(living + skipped, world.now()));
    act(world, next.playerId, next.deed);
    return true;
}

void Deeds::plan(World& world) {
    constexpr Seconds hour = 3600, mostHours = 24;
    const Seconds present = world.now() / hour, last = world.store.number("deeds");
    if (present == last) return;
    world.store.setNumber("deeds", present);
    if (last == 0) return;  // the world is new
    if (dateNumber(last * hour) != dateNumber(present * hour)) {
        const auto begin = [&](const ResidentRow* resident) {
            due.push_back({residentId(*resident), "", present * hour});
        };
        std::ranges::for_each(world.rules.resident.all(), begin);
        std::ranges::for_each(world.rules.disciple.all(), begin);
    }
    const Seconds end = std::min(last + mostHours, present);
    skipped = (present - end) * hour;
    for (Seconds each = last + 1; each <= end; ++each) {
        const int onClock = fmt::localtime(std::time_t(each * hour)).tm_hour;
        for (const DeedRow* row : world.rules.deed.all()) {
            if (row->hour != onClock || !deeds.contains(row->deed)) continue;
            const auto draw = [&](const ResidentRow* resident) {
                if (world.random.between(1, 100) <= row->chance)
                    due.push_back({residentId(*resident), row->deed, each * hour});
            };
            std::ranges::for_each(world.rules.resident.all(), draw);
            if (row->all) std::ranges::for_each(world.rules.disciple.all(), draw);
        }
    }
}

void Deeds::act(World& world, const std::string& playerId, const std::string& name) const {
    try {
        world.beginDay(playerId);
        Player& resident = world.player(playerId);
        refuseIf(!resident.isResident(), ErrorCode::NO_PLAYER);  // an older player has his id
        if (!name.empty()) deeds.at(name)(resident, world);
        world.commit();
    } catch (const Refusal&) {
        world.rollback();
    } catch (const std::exception& error) {
        world.rollback();
        Log::warn("deed {} failed: {}", name, error.what());
    }
}
