#include "climb/tower_stage.hpp"

#include "config/config_stage.hpp"
#include "shell/session.hpp"

std::optional<TowerStage> stageOf(const Session& session, int tower, int number) {
    const auto read = [&](const auto& table) -> std::optional<TowerStage> {
        const auto* row = table.getVarByIndex(number);
        if (!row) return std::nullopt;
        const std::string name = tower == Tower::boss ? row->name : session.getText("Pve_1", number);
        return TowerStage{name, row->needLevel, row->level, row->second};
    };
    return tower == Tower::boss ? read(session.tables.areaBoss) : read(session.tables.area);
}

int clearedStage(const PlayerData& player, int tower) {
    return tower == Tower::boss ? player.stageBoss : player.stage;
}
