#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/tables.hpp"
#include "core/time_utils.hpp"
#include "data/party_war_records.hpp"

// The guild war, the same in every week: sign-up, a selection round that leaves 32 guilds, then five knockout
// rounds. Client and server read all of it off the clock.
//
//     phase   1 to 3           4, 5   6, 7   8, 9   10, 11   12, 13   14
//     stage   0                32     16     8      4        2        1     guilds that are still in it
//     index   0                1      2      3      4        5        6     rounds that have been fought

struct WarStatus {
    enum Phase { signUp = 1, selection = 3, bracket, over = 14 };

    int phase = over;  // an id of ConfigTongFightTime
    Seconds left = 0;
    int war = 0;  // see getWarId()

    bool isSameStage(const WarStatus& other) const { return phase == other.phase && war == other.war; }
};
WarStatus getWarStatus(const ConfigTongFightTime& phases, Seconds now);
int getTimeStep(int phase);
int getTimeStepIndex(int phase);
// The round in which a guild stops at this stage, or wins: 32 gives 1, 1 gives 6.
int converRoundToIndex(int stage);
// A round is being fought.
bool isFightPhase(int phase);
// Formations may change: not while there is fighting, nor in the hour before.
bool isMatrixTime(const WarStatus& status);
// Whether a server line has the war at all: the second one got it later.
bool isWarOpen(int serverId, Seconds now);
// The war that a moment belongs to. They are counted by weeks, from Monday to Sunday.
int getWarId(Seconds time);

// ---- The bracket

inline constexpr int warGuilds = 32;
// Guilds meet in a knockout round, 1 to 5, when they are in the same group.
constexpr int warGroup(int position, int index) { return ((position - 1) >> index) + 1; }

// The place of a guild: the stage that it has reached and its position; a stage of 64 when it isn't in it.
struct WarPlace {
    static constexpr int nowhere = 64;

    int stage = nowhere;
    int position = 0;
};
WarPlace getTongStepAndPos(const std::vector<WarGuild>& guilds, int tongId, int phase);
bool isOut(const WarPlace& place, int phase);
// Whom a guild meets in the round of this phase.
const WarGuild* getWarTarget(const std::vector<WarGuild>& guilds, int tongId, int phase);

// ---- Matches and rewards

// A match is known by its guilds, the larger number first, its round, 1 to 6, and its war.
struct WarMatchId {
    int tong1 = 0;
    int tong2 = 0;
    int round = 0;
    int war = 0;

    std::string text() const;
};
WarMatchId warMatchId(int oneTong, int otherTong, int round, int war);
// Nothing when the text is none.
std::optional<WarMatchId> readWarMatchId(std::string_view text);

// What a member has won, as his `fightId` holds it: the war, and a rank of ConfigTongAward.
struct WarReward {
    int war = 0;
    int rank = 0;

    std::string text() const;
};
std::optional<WarReward> readWarReward(std::string_view fightId);
// In the running war a reward shows once the round is over that it was won in.
bool haveReward(std::string_view fightId, int war, int phase);
