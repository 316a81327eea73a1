#include "data/party_war_rules.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <ctime>

#include "config/config_guild.hpp"
#include "config/config_language.hpp"

constexpr Seconds dayLength = 86400;

static std::tm warClock(Seconds now) {
    const std::time_t time = now;
    std::tm date{};
    localtime_r(&time, &date);
    return date;
}

static Seconds secondOfDay(int hour, int minute, int second) { return hour * 3600 + minute * 60 + second; }

WarStatus getWarStatus(const ConfigTongFightTime& phases, Seconds now) {
    const std::tm date = warClock(now);
    const int weekday = date.tm_wday == 0 ? 7 : date.tm_wday;
    const Seconds clock = secondOfDay(date.tm_hour, date.tm_min, date.tm_sec);
    for (const TongFightTimeRow* row : phases.all()) {
        if (weekday < row->start_wday) continue;
        const Seconds start = secondOfDay(row->start_hour, row->start_min, row->start_sec);
        const Seconds end = secondOfDay(row->end_hour, row->end_min, row->end_sec);
        const Seconds left = (row->end_wday - row->start_wday) * dayLength + end - start -
                             ((weekday - row->start_wday) * dayLength + clock - start);
        if (left >= 0) return {row->id, left, getWarId(now)};
    }
    return {.war = getWarId(now)};
}

int getTimeStepIndex(int phase) { return phase < WarStatus::bracket ? 0 : phase / 2 - 1; }

int getTimeStep(int phase) { return phase < WarStatus::bracket ? 0 : 64 >> getTimeStepIndex(phase); }

int converRoundToIndex(int stage) {
    int index = 6;
    while (index > 1 && 64 >> index != stage) --index;
    return index;
}

bool isFightPhase(int phase) { return phase >= WarStatus::selection && phase % 2 == 1; }

bool isMatrixTime(const WarStatus& status) {
    constexpr Seconds lock = 3600;
    if (status.phase == WarStatus::signUp || status.phase == WarStatus::over) return true;
    return !isFightPhase(status.phase) && (status.left == 0 || status.left >= lock);
}

bool isWarOpen(int serverId, Seconds now) {
    return serverId != 2 || !TimeUtils::isTimeIn("2015-3-18 23:59:59", "2015-8-16 23:59:59", now);
}

int getWarId(Seconds time) {
    constexpr int thursday = 3, week = 7;  // 1970 began on a Thursday
    return int((TimeUtils::dayNumber(time) + thursday) / week);
}

// ---- The bracket

static const WarGuild* findWarGuild(const std::vector<WarGuild>& guilds, int tongId) {
    const auto found = std::find_if(guilds.begin(), guilds.end(),
                                    [=](const WarGuild& guild) { return guild.tongId == tongId; });
    return found == guilds.end() ? nullptr : &*found;
}

WarPlace getTongStepAndPos(const std::vector<WarGuild>& guilds, int tongId, int phase) {
    const WarGuild* guild = findWarGuild(guilds, tongId);
    if (!guild) return {};
    return {guild->rank ? guild->rank : getTimeStep(phase), guild->id};
}

bool isOut(const WarPlace& place, int phase) {
    return phase >= WarStatus::bracket && getTimeStep(phase) < place.stage;
}

const WarGuild* getWarTarget(const std::vector<WarGuild>& guilds, int tongId, int phase) {
    const int stage = getTimeStep(phase), index = getTimeStepIndex(phase);
    const WarPlace own = getTongStepAndPos(guilds, tongId, phase);
    if (stage < 2 || own.stage != stage) return nullptr;
    for (const WarGuild& guild : guilds)
        if (guild.tongId != tongId && (guild.rank == 0 || guild.rank == stage) &&
            warGroup(guild.id, index) == warGroup(own.position, index))
            return &guild;
    return nullptr;
}

// ---- Matches and rewards

// Whole numbers joined by "_", and nothing else.
template <size_t count>
static std::optional<std::array<int, count>> readNumbers(std::string_view text) {
    std::array<int, count> numbers{};
    const char *next = text.data(), *const end = next + text.size();
    for (int& number : numbers) {
        if (&number != &numbers.front() && (next == end || *next++ != '_')) return std::nullopt;
        const auto [after, error] = std::from_chars(next, end, number);
        if (error != std::errc() || number < 0) return std::nullopt;
        next = after;
    }
    return next == end ? std::optional(numbers) : std::nullopt;
}

std::string WarMatchId::text() const { return fmt::format("{}_{}_{}_{}", tong1, tong2, round, war); }

WarMatchId warMatchId(int oneTong, int otherTong, int round, int war) {
    return {std::max(oneTong, otherTong), std::min(oneTong, otherTong), round, war};
}

std::optional<WarMatchId> readWarMatchId(std::string_view text) {
    const auto numbers = readNumbers<4>(text);
    if (!numbers) return std::nullopt;
    const auto& [tong1, tong2, round, war] = *numbers;
    return WarMatchId{tong1, tong2, round, war};
}

std::string WarReward::text() const { return fmt::format("{}_{}", war, rank); }

std::optional<WarReward> readWarReward(std::string_view fightId) {
    const auto numbers = readNumbers<2>(fightId);
    return numbers ? std::optional(WarReward{(*numbers)[0], (*numbers)[1]}) : std::nullopt;
}

bool haveReward(std::string_view fightId, int war, int phase) {
    const auto reward = readWarReward(fightId);
    return reward && (reward->war != war || getTimeStepIndex(phase) >= reward->rank);
}
