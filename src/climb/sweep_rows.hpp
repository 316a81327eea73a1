#pragma once

#include "fight/fight_reward.hpp"
#include "shell/session.hpp"

// What a sweep has brought so far.
struct SweepSum {
    FightReward all;
    int settled = 0;  // requests: each clears the stage once, or five times
    int lost = 0;

    void add(const FightReward& reward);
};

// The rows of the sweep panel's list. A title is the text of its key with the number of the fight.
NodeRef sweepTitleRow(const std::string& layout, const std::string& title, const std::string& state = "");
NodeRef sweepWonRow(Session& session, const std::string& title, const FightReward& reward);
NodeRef sweepSumRow(Session& session, const std::string& title, const FightReward& all);

// Fills an area with copies of a cell from its upper left corner, `columns` side by side; gives the height
// that they take.
float fillCells(Node& area, const std::string& fragment, int columns, Size step, int count,
                const std::function<void(int index, Node& cell)>& fill);
