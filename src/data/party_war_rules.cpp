#include "data/party_war_rules.hpp"

#include <ctime>

#include "config/config_guild.hpp"

constexpr Seconds dayLength = 86400;

static Seconds secondOfDay(int hour, int minute, int second) { return hour * 3600 + minute * 60 + second; }

WarStatus getWarStatus(const ConfigTongFightTime& phases, Seconds now) {
    const std::time_t time = now;
    std::tm date{};
    localtime_r(&time, &date);
    const int weekday = date.tm_wday == 0 ? 7 : date.tm_wday;
    const Seconds clock = secondOfDay(date.tm_hour, date.tm_min, date.tm_sec);
    for (const TongFightTimeRow* row : phases.all()) {
        if (weekday < row->start_wday) continue;
        const Seconds start = secondOfDay(row->start_hour, row->start_min, row->start_sec);
        const Seconds end = secondOfDay(row->end_hour, row->end_min, row->end_sec);
        const Seconds left = (row->end_wday - row->start_wday) * dayLength + end - start -
                             ((weekday - row->start_wday) * dayLength + clock - start);
        if (left >= 0) return {row->id, left};
    }
    return {};
}

bool isWarOpen(int serverId, Seconds now) {
    return serverId != 2 || !TimeUtils::isTimeIn("2015-3-18 23:59:59", "2015-8-16 23:59:59", now);
}
