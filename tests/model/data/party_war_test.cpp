#include "data/party_war_rules.hpp"

#include <gtest/gtest.h>

#include "support/device.hpp"

TEST(GuildWar, FollowsTheWeek) {
    const struct {
        const char* time;
        int phase;
        Seconds left;
        int stage;
        bool canChange;
    } cases[] = {{"2015-6-22 00:00:00", 1, 259199, 0, true}, {"2015-6-22 09:00:00", 1, 226799, 0, true},
                 {"2015-6-24 23:59:59", 1, 0, 0, true},      {"2015-6-25 00:00:30", 2, 43169, 0, true},
                 {"2015-6-25 10:59:59", 2, 3600, 0, true},   {"2015-6-25 11:00:00", 2, 3599, 0, false},
                 {"2015-6-25 12:09:59", 3, 0, 0, false},     {"2015-6-25 12:10:00", 4, 28199, 32, true},
                 {"2015-6-25 20:00:00", 5, 599, 32, false},  {"2015-6-25 23:30:00", 6, 44999, 16, true},
                 {"2015-6-26 18:59:59", 8, 3600, 8, true},   {"2015-6-26 19:30:00", 8, 1799, 8, false},
                 {"2015-6-26 19:59:59", 8, 0, 8, true},      {"2015-6-27 11:59:00", 10, 59, 4, false},
                 {"2015-6-27 20:09:59", 13, 0, 2, false},    {"2015-6-27 20:10:00", 14, 0, 1, true},
                 {"2015-6-28 23:59:59", 14, 0, 1, true}};
    const int war = getWarId(*TimeUtils::parseTime(cases[0].time));
    for (const auto& [time, phase, left, stage, canChange] : cases) {
        const Seconds now = *TimeUtils::parseTime(time);
        const WarStatus status = getWarStatus(gameTables().tongFightTime, now);
        EXPECT_EQ(status.phase, phase) << time;
        EXPECT_EQ(status.left, left) << time;
        EXPECT_EQ(getTimeStep(status.phase), stage) << time;
        EXPECT_EQ(isMatrixTime(status), canChange) << time;
        EXPECT_EQ(getWarId(now), war) << time;
    }
    EXPECT_EQ(getWarId(*TimeUtils::parseTime("2015-6-29 00:00:00")), war + 1);

    EXPECT_FALSE(isWarOpen(2, Device::noon));
    EXPECT_TRUE(isWarOpen(1, Device::noon));
    EXPECT_TRUE(isWarOpen(2, *TimeUtils::parseTime("2015-8-17 00:00:00")));
}

// Guild 101 stands at position 1, 102 at 2 and so on.
TEST(GuildWar, FindsWhoMeetsWhom) {
    std::vector<WarGuild> guilds;
    for (int i = 1; i <= warGuilds; ++i) guilds.push_back({.id = i, .tongId = 100 + i});
    const auto opponent = [&](int tongId, int phase) {
        const WarGuild* found = getWarTarget(guilds, tongId, phase);
        return found ? found->tongId : 0;
    };
    EXPECT_EQ(opponent(101, 3), 0);
    EXPECT_EQ(opponent(101, 4), 102);
    EXPECT_EQ(opponent(132, 5), 131);
    for (int i = 0; i < warGuilds; i += 2) guilds[i].rank = 32;
    EXPECT_EQ(opponent(102, 6), 104);
    EXPECT_EQ(opponent(101, 6), 0);
    EXPECT_TRUE(isOut(getTongStepAndPos(guilds, 101, 6), 6));
    EXPECT_FALSE(isOut(getTongStepAndPos(guilds, 102, 6), 6));
    EXPECT_TRUE(isOut(getTongStepAndPos(guilds, 99, 4), 4));
    EXPECT_FALSE(isOut(getTongStepAndPos(guilds, 99, 3), 3));
    for (WarGuild& guild : guilds)
        if (guild.id != 8 && guild.id != 30) guild.rank = 32;
    EXPECT_EQ(opponent(108, 12), 130);
    guilds[7].rank = 1, guilds[29].rank = 2;
    EXPECT_EQ(opponent(108, 14), 0);
    EXPECT_FALSE(isOut(getTongStepAndPos(guilds, 108, 14), 14));
    EXPECT_TRUE(isOut(getTongStepAndPos(guilds, 130, 14), 14));
}

TEST(GuildWar, ReadsWhatItWrites) {
    const WarMatchId match = warMatchId(10'003, 10'045, 2, 2373);
    EXPECT_EQ(match.text(), "10045_10003_2_2373");
    EXPECT_EQ(readWarMatchId(match.text())->text(), match.text());
    for (const char* text : {"", "1_2_3", "1_2_3_4_5", "1_2_3_", "1_2_3_-4", "../2_3_4", "1_2_3_4/"})
        EXPECT_FALSE(readWarMatchId(text)) << text;

    const struct {
        const char* fightId;
        int phase;
        bool waits;
    } rewards[] = {{"7_1", 3, false},  {"7_1", 4, true}, {"7_6", 13, false}, {"7_6", 14, true},
                   {"7_7", 14, false}, {"6_7", 1, true}, {"0", 14, false},   {"", 14, false}};
    for (const auto& [fightId, phase, waits] : rewards)
        EXPECT_EQ(haveReward(fightId, 7, phase), waits) << fightId << " in phase " << phase;
}
