#include "reward/tip_task.hpp"

#include <fmt/format.h>

#include "config/config_activity.hpp"
#include "shell/labels.hpp"

using namespace actions;

TipTask::TipTask(Session& session) : BaseUI(session, "Tip_Task") {}

void TipTask::onEnter() {
    BaseUI::onEnter();
    setZ(1986);
    setOpacity(0);
    run(sequence(fadeIn(0.2f), delay(2), fadeOut(0.2f), removeSelf()));
}

void TipTask::show(Session& session, const Task& task) {
    auto* note = session.panels.getUIInRoot<TipTask>();
    if (!note) note = &engine().director.runningScene()->add(make<TipTask>(session));
    note->fill(task);
}

static const char* kindLabel(int type) {
    switch (type) {
    case Task::mainLine: return "ui/ui_res/jiangli_renwu_biaoqian_zhuxian_img.png";
    case Task::daily: return "ui/ui_res/jiangli_renwu_biaoqian_richang_img.png";
    case Task::challenge: return "ui/ui_res/jiangli_renwu_biaoqian_tiaozhan_img.png";
    case Task::party: return "ui/ui_res/jiangli_renwu_biaoqian_menpai_img.png";
    default: return nullptr;
    }
}

void TipTask::fill(const Task& task) {
    const MissionRow& row = *task.row;
    // The stage map and the arena have their buttons where it usually stands.
    const bool leadsToFight = row.guide == 2 || row.guide == 3;
    const bool sweeps = session.panels.getPanel(GameConst::SWEEP_PANEL_TAG);  // down to the foot
    setPosition(position().x, sweeps ? engine().screen.size().height - 75 : leadsToFight ? 90 : 220);

    widget<Label>("tx_jd_x").setText(session.getText("Task_1"));
    widget<Label>("tx_name").setText(row.name);
    if (const char* label = kindLabel(row.type)) widget<Image>("iv_type").setPicture(label);
    showGrowth(growthOf(task, session));

    const Reward reward = rewardOf(task, session);
    widget<Image>("iv_ic_item").setPicture(rewardIcon(reward, session));
    widget<Label>("bl_num_item").setText(std::to_string(reward.count));

    const TaskProgress progress = getTaskProgress(task, session.model.playerData, session.tables);
    widget<Label>("bm_num").setText(fmt::format("{}/{}", progress.now, progress.goal));
    widget<Bar>("bar").setPercent(progress.done() ? 100 : 100.0 * progress.now / progress.goal);
}

void TipTask::showGrowth(const Reward& growth) {
    widget<Image>("iv_ic_exp").setPicture(rewardIcon(growth, session));
    widget<Label>("bl_num_exp").setText(shortCount(growth.count));
    for (const char* part : {"iv_ic_exp", "bl_num_exp"}) widget(part).setVisible(growth.count > 0);
}
