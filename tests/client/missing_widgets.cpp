#include <gtest/gtest.h>

#include "support/expected_log.hpp"

namespace {

// Any test fails that asks a layout for a widget that isn't there, or whose callbacks throw, unless it has an
// ExpectedLog.
class MissingWidgets : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override {
        unexpectedLog = [](std::string_view line) {
            fmt::print(stderr, "{}\n", line);
            if (line.find(": layout ") != line.npos || line.starts_with("exception in "))
                ADD_FAILURE() << line;
        };
        Log::redirect(unexpectedLog);
    }
};

const bool watching = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new MissingWidgets);
    return true;
}();

}  // namespace
