#include "data/active_data.hpp"

#include <algorithm>

#include "config/config_activity.hpp"

const ActiveEntry* ActiveData::getServerActiveByType(int type) const {
    const auto found = std::find_if(activeList.begin(), activeList.end(),
                                    [&](const ActiveEntry& active) { return active.id == type; });
    return found == activeList.end() ? nullptr : &*found;
}

bool ActiveData::isActiveInTime(int type, Seconds now) const {
    const ActiveEntry* active = getServerActiveByType(type);
    return active && active->startTime < now && now < active->endTime;
}

bool ActiveData::isRunning(const ActiveRow& activity, Seconds now) const {
    return activity.ever ? TimeUtils::isTimeIn(activity.start_time, activity.end_time, now)
                         : isActiveInTime(activity.type, now);
}
