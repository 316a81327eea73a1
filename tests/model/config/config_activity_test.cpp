#include "config/config_activity.hpp"

#include <gmock/gmock.h>

#include <set>

#include "config/tables.hpp"
#include "core/files.hpp"
#include "data/active_data.hpp"
#include "support/ids_of.hpp"
#include "support/temporary_folder.hpp"

namespace {

using ::testing::ElementsAre;

struct Activities : testing::Test {
    TemporaryFolder writable;
    TableFaults faults;
    Tables tables{Files(PROJECT_FOLDER, writable.path), faults};
    Seconds now = *TimeUtils::parseTime("2016-5-1 12:00:00");
    ActiveData active;
    std::set<int> gifts, claimable;
    ActivityState state{
        .isRunning = [this](const ActiveRow& row) { return active.isRunning(row, now); },
        .haveGift = [this](int gift) { return gifts.contains(gift); },
        .checkCanGetById = [this](int id) { return claimable.contains(id); },
    };
};

TEST_F(Activities, ListWhatRunsAndWhatCanBeClaimedFirst) {
    EXPECT_THAT(idsOf(tables.active.getInTimeActivity(state)), ElementsAre(3, 4, 1, 2, 5, 6, 7));

    for (const int type : {13, 19})  // the exchange, and a bonus that no list shows
        active.activeList.push_back({type, now - 1, now + 100'000'000});
    gifts = {401, 301, 302, 303};
    claimable = {6, 1};
    EXPECT_THAT(idsOf(tables.active.getInTimeActivity(state)), ElementsAre(1, 6, 3, 4, 8, 5, 7));

    gifts = {401, 301, 302, 303, 304, 15};
    EXPECT_THAT(idsOf(tables.active.getInTimeActivity(state)), ElementsAre(6, 3, 4, 8, 7));

    gifts.clear();
    now = *TimeUtils::parseTime("2019-3-18 23:59:01");
    EXPECT_THAT(idsOf(tables.active.getInTimeActivity(state)), ElementsAre(6, 3, 4, 8, 5, 7));
}

TEST_F(Activities, OfferWhatTheStoreSells) {
    EXPECT_THAT(idsOf(tables.pay.getNoGiftTable(false, true)),
                ElementsAre(1, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12));
    EXPECT_THAT(idsOf(tables.pay.getNoGiftTable(true, true)), ElementsAre(3, 4, 5, 6, 7, 8, 9, 10, 11, 12));
    EXPECT_THAT(idsOf(tables.pay.getNoGiftTable(false, false)), ElementsAre(3, 4, 5, 6, 7, 8));
}

}  // namespace
