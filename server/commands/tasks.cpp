// Tasks, and what they bring.

#include "config/config_activity.hpp"
#include "data/task_data.hpp"
#include "server/activities.hpp"
#include "server/commands.hpp"

namespace {

// A task is paid once. It stays, marked, so that nothing offers it again.
void finish(Player& self, World& world, int missionId) {
    const Mission* task = self.tasks.find(missionId);
    const MissionRow* row = world.tables.mission.getVarById(missionId);
    refuseIf(!task || !row || row->type == Task::party, ErrorCode::MISSION_NOT_EXISTS);
    refuseIf(task->taken, ErrorCode::MISSION_HAS_FINISH);
    refuseIf(!self.isOpen(*task), ErrorCode::MISSION_LEVER_ERROR);
    refuseIf(!getTaskProgress({row, task->amount}, self.data, world.tables).done(),
             ErrorCode::MISSION_CODITION);
    self.tasks.edit(missionId).taken = 1;

    constexpr int silver = 1, ingots = 2;
    const ItemCount thing = getTaskItem(*row, self.data.isMale(), isRunning(world, ServerActive::bubble));
    self.giveExp(getTaskExp(*row, self.data.level));
    if (row->bonus_gold > 0)
        self.give(ingots, row->bonus_gold);
    else if (row->bonus_money > 0)
        self.give(silver, row->bonus_money);
    else
        self.give(thing.id, thing.count);
    self.offerTask(row->next_id);
}

}  // namespace

void taskCommands(Commands& commands) { commands.on(Cmd::FINISH_MISSION, {"missionId"}, finish); }
