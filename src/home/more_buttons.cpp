#include "home/more_buttons.hpp"

#include "doors/dialog.hpp"
#include "doors/events.hpp"
#include "doors/guild.hpp"
#include "doors/rise.hpp"
#include "doors/talk.hpp"
#include "home/red_dot.hpp"
#include "shell/waiting.hpp"

using namespace actions;
using namespace GameConst;

constexpr float radius = 110;
constexpr float startAngle = 180;  // where the toggle stands
constexpr Vec2 dotOnButton{70, 75};

static CustomButton& addButton(Node& menu, const char* name, const char* normal, Vec2 at,
                               std::function<void()> action) {
    CustomButton& button = menu.add(make<CustomButton>(normal));
    button.name = name;
    button.setPosition(at);
    button.setOpacity(0);
    button.onClick(std::move(action));
    button.setTakesTouches(false);
    return button;
}

MoreButtons::MoreButtons(Session& session)
    : session(session),
      backdrop(add(make<Image>("ui/ui_res/home_hengduo_daquan_img.png"))),
      guildButton(
          addRingButton("btn_guild", "ui/ui_res/home_menpai_btn_0.png", 225, [this] { openGuild(); })),
      friendsButton(addButton(*this, "btn_friends", "ui/ui_res/home_Frined_btn_0.png", {0, 0},
                              [&session] { session.panels.showMainPanel(Doors::Friend); })),
      toggleButton(
          addButton(*this, "btn_more", "ui/ui_res/home_more_btn_0.png", {0, -radius}, [this] { toggle(); })),
      toggleDot(add(make<RedDot>(Vec2{25, -80}), 10)),
      friendsDot(friendsButton.add(make<RedDot>(dotOnButton))),
      guildDot(guildButton.add(make<RedDot>(dotOnButton))) {
    backdrop.setOpacity(0);
    guildButton.setPictures("", "ui/ui_res/home_renwu_btn_1.png", "ui/ui_res/home_renwu_btn_2.png");
    addRingButton("btn_settings", "ui/ui_res/home_shezhi_btn_0.png", 360,
                  [&session] { session.panels.popUIToRoot(Doors::DialogSetting); });
    addRingButton("btn_skills", "ui/ui_res/home_ziliao_btn_0.png", 315,
                  [&session] { session.panels.showMainPanel(Doors::SkillPanel); });
    addRingButton("btn_ranking", "ui/ui_res/home_paiming_btn_0.png", 270,
                  [&session] { session.panels.showMainPanel(Doors::Top); });
    toggleButton.setZ(10);
    toggleButton.setScale(0.8f);
    toggleButton.setOpacity(255);
    toggleButton.setTakesTouches(true);

    session.model.events.listen(
        ModelEvent::party_new_apply, [this] { refresh(); }, *this);
    session.model.eventManager.push(
        Hub::updateMoreRequest, [this] { refresh(); }, *this);
}

CustomButton& MoreButtons::addRingButton(const char* name, const char* normal, float endAngle,
                                         std::function<void()> action) {
    CustomButton& button = addButton(*this, name, normal, {0, -radius}, std::move(action));
    button.setScale(0.8f);
    button.setRadius(radius);
    button.setStartAngle(startAngle);
    button.setEndAngle(endAngle);
    ring.push_back(&button);
    return button;
}

void MoreButtons::toggle() {
    if (engine().input.repeats()) return;
    for (CustomButton* button : ring) button->goAction(isClose);
    backdrop.stopActions();
    friendsButton.stopActions();
    if (isClose) {
        toggleButton.setPictures("ui/ui_res/home_more_btn_0.png");
        backdrop.run(fadeOut(0.4f));
        friendsButton.run(sequence(fadeOut(0.5f), call([this] { friendsButton.setTakesTouches(false); })));
    } else {
        toggleButton.setPictures("ui/ui_res/home_moreshou_btn_0.png");
        backdrop.setScale(0.5f);
        backdrop.run(parallel(scaleTo(0.4f, 1).ease(Ease::backOut), fadeIn(0.4f)));
        friendsButton.setScale(0.5f);
        friendsButton.run(sequence(delay(0.3f), parallel(fadeIn(0.2f), scaleTo(0.2f, 1).ease(Ease::backOut)),
                                   call([this] { friendsButton.setTakesTouches(true); })));
    }
    isClose = !isClose;
}

void MoreButtons::openGuild() {
    if (session.model.playerData.isInParty())
        session.panels.popUIToRoot(Doors::PartyMainUI);
    else
        session.panels.popPanel(Doors::PartyJoinUI);
}

void MoreButtons::refresh() {
    friendsDot.show(Waiting::friendRequests(session));
    guildDot.show(Waiting::guildRequests(session));
    toggleDot.show(Waiting::friendRequests(session) || Waiting::guildRequests(session));
}
