#pragma once

#include "shell/practice_display.hpp"
#include "visit/neighbour.hpp"
#include "visit/visit_head.hpp"
#include "visit/visit_yard.hpp"

// Another player's home, laid over the own one. Whoever drags it aside, or taps an arrow, comes to the next.
class OtherScene : public BaseUI {
public:
    OtherScene(Session& session, const std::shared_ptr<const OtherPlayer>& player, int visitType);

    void onBackKey() override { goHome(); }

protected:
    void onEnter() override;
    void onExit() override { session.armatures.destoryHomeArmature(); }

private:
    void addScenery();
    void formatView(const OtherPlayer& player, int type);
    void goHome();

    void onPageTouched(Touch phase);
    void openCard(PracticeDisplay::Who who);
    void turnPage(Neighbour neighbour);
    void visit(Neighbour neighbour);

    void absorb();
    void playOverBall(const GameConst::Animation& animation, std::function<void()> over);

    // The record of whom the player visits. What is done to him here is noted in it.
    const std::shared_ptr<OtherPlayer> playerData = std::make_shared<OtherPlayer>();
    int visitType = 0;  // whose neighbours come next

    Node& ground = widget("ground");
    Node& playerLayer = widget("playerLayer");
    Node& uiLayer = widget("uiLayer");
    Node& page = widget("page");
    PracticeDisplay& practice;
    VisitYard& yard;
    VisitHead& head;
    PracticeDisplay::Who touched = PracticeDisplay::nobody;
};
