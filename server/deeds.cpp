#include "server/deeds.hpp"

#include <fmt/chrono.h>

#include "core/log.hpp"
#include "server/refusal.hpp"
#include "server/residents.hpp"
#include "server/server_tables.hpp"

void Deeds::passTime(World& world) const {
    constexpr Seconds hour = 3600, mostHours = 24;
    const Seconds present = world.now() / hour, last = world.store.number("deeds");
    if (present == last) return;
    world.store.setNumber("deeds", present);
    if (last == 0) return;  // the world is new
    for (Seconds each = std::max(last, present - mostHours) + 1; each <= present; ++each)
        live(world, fmt::localtime(std::time_t(each * hour)).tm_hour);
}

void Deeds::live(World& world, int hour) const {
    for (const DeedRow* row : world.rules.deed.all()) {
        const auto deed = deeds.find(row->deed);
        if (row->hour != hour || deed == deeds.end()) continue;
        for (const ResidentRow* resident : world.rules.resident.all()) {
            if (world.random.between(1, 100) > row->chance) continue;
            try {
                deed->second(world.player(residentId(*resident)), world);
                world.commit();
            } catch (const Refusal&) {
                world.rollback();
            } catch (const std::exception& error) {
                world.rollback();
                Log::warn("deed {} failed: {}", row->deed, error.what());
            }
        }
    }
}
