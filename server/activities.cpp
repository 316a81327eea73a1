#include "server/activities.hpp"

#include <algorithm>

#include "config/config_activity.hpp"

std::vector<ActiveEntry> activities(const World& world) {
    constexpr Seconds day = 86400;
    const Seconds now = world.now();
    const Seconds today = now / day * day;
    const int bonus = int(ServerActive::pveExeDouble) + int(now / day % 6);
    std::vector<ActiveEntry> list;
    for (const ActiveRow* row : world.tables.active.all()) {
        if (row->ever) continue;
        ActiveEntry entry{.id = row->type};
        if (!row->start_time.empty()) {
            entry.startTime = TimeUtils::parseTime(row->start_time).value_or(0);
            entry.endTime = TimeUtils::parseTime(row->end_time).value_or(0);
        } else if (row->type == bonus || row->type == int(ServerActive::bubble)) {
            entry.startTime = today;
            entry.endTime = today + day;
        }
        if (entry.startTime <= now && now < entry.endTime) list.push_back(entry);
    }
    return list;
}

static bool isOnList(const World& world, int type) {
    const auto running = activities(world);
    return std::any_of(running.begin(), running.end(),
                       [=](const ActiveEntry& entry) { return entry.id == type; });
}

bool isRunning(const World& world, ServerActive active) { return isOnList(world, int(active)); }

bool isRunning(const World& world, const ActiveRow& activity) {
    return activity.ever ? TimeUtils::isTimeIn(activity.start_time, activity.end_time, world.now())
                         : isOnList(world, activity.type);
}
