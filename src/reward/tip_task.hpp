#pragma once

#include "shell/base_ui.hpp"
#include "shell/reward.hpp"

// The note that a task has moved on: how far it is and what it will bring. There is one at a time, which
// takes over the news that come while it is there.
class TipTask : public BaseUI {
public:
    explicit TipTask(Session& session);

    static void show(Session& session, const Task& task);

private:
    void fill(const Task& task);
    void showGrowth(const Reward& growth);
    void onEnter() override;
};
