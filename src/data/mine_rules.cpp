#include "data/mine_rules.hpp"

#include <algorithm>

#include "config/config_idle.hpp"

double getMineralFinishedPercent(const MineSlot& slot, const ConfigCoal& minerals, Seconds now) {
    const CoalRow* mineral = minerals.getVarById(slot.cid);
    if (!mineral || mineral->power <= 0) return 0;
    constexpr double workers = 6;
    const Seconds end = slot.xt > 0 ? std::min(slot.xt, now) : now;
    const double done =
        double(end - slot.st) * (workers + double(slot.cps.size())) + (mineral->power - slot.nt);
    return std::clamp(100 * done / mineral->power, 0.0, 100.0);
}

std::optional<int> haveMineralFinished(const PlayerData& player, const ConfigCoal& minerals, Seconds now) {
    for (const auto& [num, slot] : player.coals)
        if (getMineralFinishedPercent(slot, minerals, now) >= 100) return num;
    return std::nullopt;
}
