#include "server/activities.hpp"

#include <fmt/format.h>

#include <algorithm>

#include "config/config_activity.hpp"
#include "core/string_utils.hpp"

std::vector<ActiveEntry> activities(const World& world) {
    const Seconds now = world.now();
    const int bonus = int(ServerActive::pveExeDouble) + int(TimeUtils::dayNumber(now) % 6);
    std::vector<ActiveEntry> list;
    for (const ActiveRow* row : world.tables.active.all()) {
        if (row->ever) continue;
        ActiveEntry entry{.id = row->type};
        if (!row->start_time.empty()) {
            entry.startTime = TimeUtils::parseTime(row->start_time).value_or(0);
            entry.endTime = TimeUtils::parseTime(row->end_time).value_or(0);
        } else if (row->type == bonus || row->type == int(ServerActive::bubble)) {
            constexpr Seconds noonAfter = 36 * 3600;
            entry.startTime = TimeUtils::midnightBefore(now);
            entry.endTime = TimeUtils::midnightBefore(entry.startTime + noonAfter);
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

std::string activityPage(const World& world, std::string_view text) {
    const auto dateText = [](Seconds time) {
        const TimeUtils::Date date = TimeUtils::dateOf(time);
        return fmt::format("{}月{}日", date.month, date.day);
    };
    const auto running = activities(world);
    std::string page;
    for (std::string section : StringUtils::split(std::string(text), "\n\n")) {
        if (section.starts_with("@")) {
            const size_t end = section.find(' ');
            const int type = StringUtils::toInt(StringUtils::number(section.substr(1, end - 1)).value_or(0));
            const auto entry = std::find_if(running.begin(), running.end(),
                                            [=](const ActiveEntry& one) { return one.id == type; });
            if (entry == running.end() || end == section.npos) continue;
            section.erase(0, end + 1);
            if (const size_t place = section.find('&'); place != section.npos)
                section.replace(place, 1, dateText(entry->startTime) + "至" + dateText(entry->endTime - 1));
        }
        page += (page.empty() ? "" : "\n\n") + section;
    }
    return page;
}
