#include "server/practice.hpp"

#include <algorithm>
#include <cmath>

#include "config/config_progress.hpp"
#include "data/practice_rules.hpp"
#include "data/seal_rules.hpp"
#include "server/server_tables.hpp"

double practiceExp(const World& world, int level, Seconds length) {
    const LevelYieldRow* row = world.rules.levelYield.getVarById(level);
    return row ? row->practiceExp * double(length) / PracticeClock::rewardStep : 0;
}

double takenBySeal(const World& world, const Player& sealed) {
    const PlayerData& data = sealed.data;
    if (data.exeType == 0 || data.occupyTime == 0) return 0;
    const PracticeClock clock = getPracticeClock(data, world.tables.suck, world.now());
    const Seconds from = std::max(data.exeTime, data.occupyTime);
    const Seconds to =
        std::min(data.exeTime + clock.passed, getReleaseTime(data.occupyTime, data.releaseTime));
    // No more than the other would have earned himself.
    const int level = std::min(data.level, data.occupyLevel);
    return std::floor(practiceExp(world, level, std::max<Seconds>(0, to - from)) *
                      world.rules.rules.sealedShare);
}

void noteTaking(World& world, Player& holder) {
    for (auto& [site, captive] : holder.data.occupyPlayers) {
        const Player* sealed = world.look(captive.playerId);
        const bool isHeld = sealed && sealed->data.occupyPlayerId == holder.data.playerId;
        captive.running = isHeld ? takenBySeal(world, *sealed) : 0;
    }
}

void endTaking(World& world, Player& sealed) {
    const double taken = takenBySeal(world, sealed);
    if (taken == 0) return;
    sealed.state.sealedExp += taken;
    if (Player* holder = world.find(sealed.data.occupyPlayerId))
        for (auto& [site, captive] : holder->data.occupyPlayers)
            if (captive.playerId == sealed.data.playerId) {
                captive.exp += taken;
                captive.running = 0;
            }
}
