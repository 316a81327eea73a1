#pragma once

#include "arena/arena_stand.hpp"
#include "shell/power_bar.hpp"

// The arena, laid over the home: the player chooses one of three others and fights him. As long as it is open
// panels lie on it, and fights lead back to it.
class ArenaScene : public BaseUI {
public:
    explicit ArenaScene(Session& session);

    void onBackKey() override { backToGate(); }

protected:
    void onEnter() override;
    void onExit() override;

private:
    enum Ask { others = 1, present };

    int changeCost() const;
    void showState();
    void loadRoles(Ask ask);
    void backToGate();

    ArenaStand& stand;
    Node& rewardEffect;
    PowerBar& powerBar;
    std::optional<int> shownWins;  // when the opponents came
    bool isOver = false;           // today's wins are complete
};
