#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

// Whole seconds: a moment since 1970, or a length of time.
using Seconds = std::int64_t;

namespace TimeUtils {

struct TimeTable {
    Seconds day = 0;
    Seconds hour = 0;
    Seconds min = 0;
    Seconds sec = 0;
};
// Splits a length of time; without days the hours may exceed 23.
TimeTable getTimeTable(Seconds length, bool withDays = false);

struct Date {
    int year = 0;
    int month = 0;
    int day = 0;
    bool operator==(const Date&) const = default;
};
// The calendar date where the player lives, and when its day began there.
Date dateOf(Seconds time);
Seconds midnightBefore(Seconds time);
// The days of that calendar since 1970.
Seconds dayNumber(Seconds time);

// The moment that a text such as "2015-3-18 00:00:00" names on the player's calendar.
std::optional<Seconds> parseTime(std::string_view text);
// Both ends included; false when one of the texts names no moment.
bool isTimeIn(std::string_view start, std::string_view end, Seconds now);

}  // namespace TimeUtils
