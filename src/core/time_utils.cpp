#include "core/time_utils.hpp"

#include <array>
#include <charconv>
#include <ctime>

namespace TimeUtils {

TimeTable getTimeTable(Seconds length, bool withDays) {
    TimeTable table;
    if (withDays) table.day = length / 86400;
    const Seconds rest = length - table.day * 86400;
    table.hour = rest / 3600;
    table.min = rest % 3600 / 60;
    table.sec = rest % 60;
    return table;
}

static std::tm calendarOf(Seconds time) {
    const std::time_t moment = time;
    std::tm local{};
    localtime_r(&moment, &local);
    return local;
}

Date dateOf(Seconds time) {
    const std::tm local = calendarOf(time);
    return {local.tm_year + 1900, local.tm_mon + 1, local.tm_mday};
}

Seconds midnightBefore(Seconds time) {
    std::tm local = calendarOf(time);
    local.tm_hour = local.tm_min = local.tm_sec = 0;
    local.tm_isdst = -1;
    return std::mktime(&local);
}

Seconds dayNumber(Seconds time) {
    // The same date in a zone without summer time.
    std::tm local = calendarOf(time);
    return timegm(&local) / 86400;
}

std::optional<Seconds> parseTime(std::string_view text) {
    constexpr std::string_view signs = "-- ::";  // what follows each number but the last
    constexpr int least[] = {1970, 1, 1, 0, 0, 0}, most[] = {9999, 12, 31, 23, 59, 59};
    std::array<int, 6> numbers{};
    for (size_t i = 0; i < numbers.size(); ++i) {
        const char* end = text.data() + text.size();
        const auto read = std::from_chars(text.data(), end, numbers[i]);
        if (read.ec != std::errc{} ||
            (i < signs.size() ? read.ptr == end || *read.ptr != signs[i] : read.ptr != end))
            return std::nullopt;
        if (numbers[i] < least[i] || numbers[i] > most[i]) return std::nullopt;
        text.remove_prefix(size_t(read.ptr - text.data()) + (i < signs.size()));
    }
    std::tm local{};
    local.tm_year = numbers[0] - 1900;
    local.tm_mon = numbers[1] - 1;
    local.tm_mday = numbers[2];
    local.tm_hour = numbers[3];
    local.tm_min = numbers[4];
    local.tm_sec = numbers[5];
    local.tm_isdst = -1;
    return std::mktime(&local);
}

bool isTimeIn(std::string_view start, std::string_view end, Seconds now) {
    const auto first = parseTime(start);
    const auto last = parseTime(end);
    return first && last && *first <= now && now <= *last;
}

}  // namespace TimeUtils
