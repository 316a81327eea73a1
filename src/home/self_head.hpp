#pragma once

#include "home/main_tip.hpp"
#include "home/red_dot.hpp"
#include "shell/purse.hpp"

// The header of the home: who the player is, how far he is and what he owns. A value that changes flashes.
// Holding it shows the player in numbers.
class SelfHead : public BaseUI {
public:
    explicit SelfHead(Session& session);

    void setHeadView();
    void updateVipState();
    void updateHead();

private:
    void showExp(double percent);
    void moveExp(double percent);
    void update();

    Bar& expBar = widget<Bar>("home_expbar");
    Node& lightImg = widget("lightImg");
    const float lightOldPosX = lightImg.position().x;

    Armature& vipEffect =
        widget("home_rolehead").add(session.armatures.create(GameConst::VIP_ANIMATION), 101);
    RedDot& vipDot = widget("home_viplogo").add(make<RedDot>(Vec2{108, 17}));
    MainTip& mTip;
    Purse& purse;

    bool firstShow = true;
    // The bar runs to a new percentage in equal steps.
    double oldExpPer = 0, expStep = 0;
    int expSteps = 0;
};
