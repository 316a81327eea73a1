#include "server/world_clock.hpp"

#include <cmath>
#include <ctime>

double WorldClock::firstOffset(double deviceTime) {
    const std::time_t now = std::time_t(std::floor(deviceTime));
    std::tm first{};
    localtime_r(&now, &first);
    first.tm_mday = 22 + (first.tm_wday + 6) % 7;
    first.tm_mon = 5;
    first.tm_year = 115;
    first.tm_isdst = -1;
    return double(std::mktime(&first) - now);
}

int dateNumber(Seconds time) {
    const TimeUtils::Date date = TimeUtils::dateOf(time);
    return (date.year * 100 + date.month) * 100 + date.day;
}
