#include <gtest/gtest.h>

#include "config/tables.hpp"
#include "core/files.hpp"
#include "support/temporary_folder.hpp"

namespace {

// Screens ask for the step after the last one to learn that there is none.
TEST(Steps, EndWithTheTable) {
    const TemporaryFolder writable;
    TableFaults faults;
    const Tables tables(Files(PROJECT_FOLDER, writable.path), faults);

    EXPECT_EQ(tables.skill.getVarByLevelAndType(2, 3)->id, 12002);
    EXPECT_FALSE(tables.skill.getVarByLevelAndType(11, 1));
    EXPECT_EQ(tables.jjc.getVarByStepType(5, 2)->win, 1000);
    EXPECT_FALSE(tables.jjc.getVarByStepType(5, 1));
    EXPECT_EQ(tables.alchemy.getVarByItemId(10015)->id, 6);
    EXPECT_FALSE(tables.vip.getVarByLevel(0));
    EXPECT_FALSE(tables.tongLevel.getVarByIndex(5));
}

}  // namespace
