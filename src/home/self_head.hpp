#pragma once

#include "home/main_tip.hpp"

// The header of the home: who the player is, how far he is and what he owns. A value that changes flashes.
// Holding it shows the player in numbers.
class SelfHead : public BaseUI {
public:
    explicit SelfHead(Session& session);

    void setHeadView();
    void updateVipState();
    void updateHead();

private:
    Armature& addFlash(Vec2 at);
    void showNumber(Label& label, std::int64_t number, Armature& flash);
    void showEnergy();
    void showExp(double percent);
    void moveExp(double percent);
    void update();
    void showRest(Seconds passed);

    Label& energyText = widget<Label>("Physical_Box");
    Label& timeText = widget<Label>("time_box");
    Label& moneyText = widget<Label>("jinbi_box");
    Label& goldText = widget<Label>("yuanbao_box");
    Bar& expBar = widget<Bar>("home_expbar");
    Node& lightImg = widget("lightImg");
    const float lightOldPosX = lightImg.position().x;

    MainTip& mTip;
    Armature& moneyEffect;
    Armature& goldEffect;
    Armature& exeEffect;

    bool firstShow = true;
    int shownEnergy = 0;
    Seconds shownPassed = -1;  // since the energy began to come back
    // The bar runs to a new percentage in equal steps.
    double oldExpPer = 0, expStep = 0;
    int expSteps = 0;
};
