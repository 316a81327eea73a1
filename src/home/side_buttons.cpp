#include "home/side_buttons.hpp"

#include "config/config_guild.hpp"
#include "config/config_idle.hpp"
#include "data/activity_reward_utils.hpp"
#include "data/mine_rules.hpp"
#include "data/party_war_rules.hpp"
#include "engine/ui/label.hpp"
#include "shell/tip_bubble.hpp"

using namespace GameConst;

SideButtons::SideButtons(Session& session)
    : BaseUI(session, "home_side"),
      awardDot(addDot("zhizunBtn")),
      miningDot(addDot("placeBtn")),
      socialDot(addDot("btnTalk")),
      taskTip(addTip(session.getText("Tip_1"), "btnTask", 0)),
      warTip(addTip("门派战报名中", "placeBtn", 24)) {
    onClick("btnTask", [&session] { session.panels.showMainPanel(TASK_PANEL_TAG, 1); });
    onClick("zhizunBtn", [&session] { session.panels.showMainPanel(ACTIVITY_PANEL_TAG); });
    onClick("placeBtn", [&session] {
        if (session.model.buttonOpen(ButtonConfig::MIJING)) session.panels.popPanel(FAM_TAG);
    });
    onClick("btnTalk", [&session] { session.panels.showMainPanel(TALK_MENU_TAG); });
    every(1, [this] { updateFamState(); });

    Node& award = widget("zhizunBtn");
    Armature& shine = award.add(session.armatures.create(AWARD_ICON_ANIMATION), -1);
    shine.setPosition(award.size().width / 2, award.size().height / 2);
    shine.play("Animation1");
}

RedDot& SideButtons::addDot(std::string_view button) {
    return widget(button).add(make<RedDot>(Vec2{70, 80}));
}

Node& SideButtons::addTip(const std::string& text, std::string_view button, float up) {
    constexpr float width = 180, left = 150;
    Node& tip = root->add(createGuideTip(text, width, true));
    tip.setPosition(widget(button).position() + Vec2{-left, up});
    tip.setVisible(false);
    return tip;
}

void SideButtons::refresh() {
    const Model& model = session.model;
    const Marks& marks = model.marks;
    socialDot.show(marks.needUpdateTalkPrivate || marks.needUpdateMsgInvite || marks.needUpdateMsgNews);

    const bool tasksWait = !model.guide.inGuide && !marks.isTaskClicked && marks.haveRCTask;
    taskTip.setVisible(tasksWait || marks.haveAward);
    static_cast<Label*>(taskTip.childByTag(1))->setText(session.getText(tasksWait ? "Tip_1" : "Tip_2"));

    // For those who could sign the guild up; afterwards it stays until they can again.
    constexpr int member = 1;
    if (model.playerData.isInParty() && model.playerData.tongPostion > member &&
        isWarOpen(model.identity.serverId, model.now()))
        warTip.setVisible(model.party.isEnroll == false &&
                          getWarStatus(session.tables.tongFightTime, model.now()).phase == WarStatus::signUp);

    const bool storeForbids = ServerType(session.settings.SERVER_TYPE) == ServerType::ios;
    awardDot.show(ActivityRewardUtils::checkActivityCanGet(model, !storeForbids));
}

void SideButtons::updateFamState() {
    const Model& model = session.model;
    miningDot.show(haveMineralFinished(model.playerData, model.tables.coal, model.now()).has_value());
}
