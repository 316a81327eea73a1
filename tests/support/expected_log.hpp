#pragma once

#include <string>
#include <vector>

#include "core/log.hpp"

// Where lines go that no test expects; empty: to the standard error.
inline std::function<void(std::string_view)> unexpectedLog;

// Takes what is logged while it lives: for tests of faults.
class ExpectedLog {
public:
    ExpectedLog() {
        Log::redirect([this](std::string_view line) { lines.emplace_back(line); });
    }
    ~ExpectedLog() { Log::redirect(unexpectedLog); }
    ExpectedLog(const ExpectedLog&) = delete;
    ExpectedLog& operator=(const ExpectedLog&) = delete;

    std::vector<std::string> lines;
};
