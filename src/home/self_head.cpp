#include "home/self_head.hpp"

#include <fmt/format.h>

#include <cmath>

#include "config/config_progress.hpp"
#include "doors/rise.hpp"
#include "doors/role.hpp"
#include "doors/shop.hpp"
#include "shell/labels.hpp"
#include "shell/press.hpp"

using namespace GameConst;

constexpr float barLength = 176;
constexpr int barSteps = 40;

SelfHead::SelfHead(Session& session)
    : BaseUI(session, "SelfHead"),
      mTip(add(make<MainTip>(session))),
      moneyEffect(addFlash(widget("home_jinbi").position())),
      goldEffect(addFlash(widget("yuanbaoBtn").position())),
      exeEffect(addFlash(widget("home_energy").position())) {
    exeEffect.setScale(0.9f, 0.6f);

    // It glows for everybody: those who have it and those who could.
    Node& frame = widget("home_rolehead");
    Armature& vipEffect = frame.add(session.armatures.create(VIP_ANIMATION), 101);
    vipEffect.setPosition(widget("toBeVip").position());
    vipEffect.play("Animation1");
    vipEffect.setOpacity(150);  // the words stay readable

    const auto toVip = [&session] { session.panels.showMainPanel(Doors::Vip, 1); };
    onClick("toBeVip", toVip);
    onClick("home_viplogo", toVip);
    onClick("yuanbaoBtn", [&session] { session.panels.showMainPanel(Doors::Shop, 2); });
    onPress(widget("headIcon"), 0.9f, [&session] { session.panels.showMainPanel(Doors::SelfInfo); });
    frame.onTouch([this](Node&, Touch phase) {
        if (phase == Touch::began) mTip.show();
        if (phase == Touch::ended || phase == Touch::cancelled) mTip.close();
    });
    on(ModelEvent::PROPOTY_STATE_CHANGE, [this] {
        if (isOnStage()) setHeadView();
    });
    onFrame([this](double) { update(); });

    updateHead();
    setHeadView();
    updateVipState();
}

void SelfHead::updateHead() {
    const PlayerData& player = session.model.playerData;
    session.avatars.setAvatar(widget<Image>("headIcon"), player.playerId,
                              player.imgs.empty() ? 0 : player.imgs.front(), player.sex);
}

void SelfHead::updateVipState() {
    const PlayerData& player = session.model.playerData;
    if (player.isVIP())
        widget<Image>("lvlImg").setPicture("ui/ui_res/vip_" + std::to_string(player.vlv) + ".png");
    widget("home_viplogo").setVisible(player.isVIP());
    widget("toBeVip").setVisible(!player.isVIP());
}

void SelfHead::setHeadView() {
    const PlayerData& player = session.model.playerData;
    setNameBySex(widget<Label>("name_Box"), player.name, player.sex);
    widget<Label>("Level_Box").setText(std::to_string(player.level));
    showEnergy();
    showNumber(moneyText, player.money, moneyEffect);
    showNumber(goldText, player.gold, goldEffect);
    const PlayerLevelRow* level = session.tables.playerLevel.getVarByIndex(player.level);
    showExp(level && level->exp > 0 ? double(player.exp) * 100 / double(level->exp) : 0);
    firstShow = false;
}

// ---- Values that flash

Armature& SelfHead::addFlash(Vec2 at) {
    Armature& flash = widget("home_under").add(session.armatures.create(COST_EFFECT), 1);
    flash.setPosition(at);
    flash.setVisible(false);
    flash.onComplete([&flash](const std::string&) { flash.setVisible(false); });
    return flash;
}

static void play(Armature& flash) {
    flash.setVisible(true);
    flash.play("Animation1");
}

void SelfHead::showNumber(Label& label, std::int64_t number, Armature& flash) {
    const std::string text = std::to_string(number);
    if (text == label.text()) return;
    if (!firstShow) play(flash);
    label.setText(text);
}

void SelfHead::showEnergy() {
    session.model.computeExecution();
    const PlayerData& player = session.model.playerData;
    if (player.currentExecution != shownEnergy && !firstShow) play(exeEffect);
    shownEnergy = player.currentExecution;
    energyText.setText(fmt::format("{}/{}", player.currentExecution, player.maxEnergy));
}

// ---- What moves by itself

void SelfHead::showExp(double percent) {
    const double old = std::exchange(oldExpPer, percent);
    if (firstShow) return moveExp(percent);
    if (percent == old) return;
    if (expSteps > 0) {  // it was on its way to another one
        expSteps = 0;
        return moveExp(percent);
    }
    // With a new level the bar fills up and begins again.
    expStep = (percent < old ? 100 - old + percent : percent - old) / barSteps;
    expSteps = barSteps;
}

void SelfHead::moveExp(double percent) {
    expBar.setPercent(percent);
    lightImg.setPosition(lightOldPosX + barLength * float(percent) / 100, lightImg.position().y);
}

void SelfHead::update() {
    if (expSteps > 0) {
        --expSteps;
        moveExp(expSteps == 0 ? oldExpPer : std::fmod(expBar.percent() + expStep, 100));
    }

    const PlayerData& player = session.model.playerData;
    const bool regains = player.ectTime > 0 && player.currentExecution < player.maxEnergy;
    showRest(regains ? std::max<Seconds>(session.model.now() - player.ectTime, 0) : 0);
}

void SelfHead::showRest(Seconds passed) {
    constexpr Seconds whole = EXECUTION_RECOVER_TIME;
    const Seconds before = std::exchange(shownPassed, passed);
    if (passed == before) return;
    if (passed / whole != before / whole) showEnergy();
    const Seconds rest = whole - passed % whole;
    timeText.setText(fmt::format("{:02}:{:02}", rest / 60, rest % 60));
}
