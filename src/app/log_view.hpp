#pragma once

#include <deque>
#include <memory>
#include <mutex>
#include <string>

#include "core/owner.hpp"
#include "engine/ui/label.hpp"

// Shows what is logged on the screen as well, each line for a while.
class LogView : public Owner {
public:
    LogView();
    ~LogView();

private:
    struct Line {
        std::string text;
        double left;  // seconds
    };

    void show(double seconds);

    std::mutex mutex;
    std::deque<std::string> arrived;  // also from the threads of a server of one's own
    std::deque<Line> lines;
    const std::shared_ptr<Label> label = make<Label>("", 16);
};
