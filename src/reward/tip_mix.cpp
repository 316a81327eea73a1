#include "reward/tip_mix.hpp"

#include "shell/cells.hpp"

TipMix::TipMix(Session& session, const Reward& reward)
    : TipCard(session, "Tip_Mix", {.z = 1987, .fadeIn = 0.2f, .fadeOut = 0.5f, .swallows = false}) {
    showReward(session, *root, reward);
}
