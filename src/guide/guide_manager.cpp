#include "guide/guide_manager.hpp"

#include "doors/events.hpp"
#include "doors/guide.hpp"
#include "doors/home.hpp"
#include "guide/guide_dialog.hpp"
#include "guide/guide_steps.hpp"
#include "shell/game_scene.hpp"
#include "shell/mask_layer.hpp"

bool GuideManager::inGuide() const { return session.model.guide.inGuide; }
int GuideManager::curStep() const { return session.model.guide.curStep; }

// ---- Where the player stands

void GuideManager::initGuideData() {
    constexpr int firstHomeStep = 6, pastGuide = 14;
    const int step = session.model.playerData.step;
    GuideState& guide = session.model.guide;
    guide = {};
    if (session.settings.debug || step >= pastGuide || !session.program.screens.has(Doors::GuideScene))
        return;
    guide.inGuide = true;
    // A chapter of the home has ten steps.
    guide.curStep = step < firstHomeStep ? step : (step - firstHomeStep + 1) * 10;
    if (step >= firstHomeStep) return;
    // This device may have seen more of the opening than the server knows.
    const StoredKeys& keys = engine().keys;
    const int seen = keys.getInteger("guideStep");
    if (seen > 0 && keys.getString("playerId") == session.model.playerData.playerId) guide.curStep = seen;
}

void GuideManager::saveCartoon(int page) {
    session.model.guide.curStep = page;
    engine().keys.setInteger("guideStep", page);
    engine().keys.flush();
}

void GuideManager::goHome() {
    initGuideData();
    session.clouds.show([&session = session] {
        engine().director.replaceScene(session.program.screens.make(Doors::HomeScene, session));
    });
}

// ---- Targets

void GuideManager::registGuideNode(Node& widget, std::string_view name) {
    if (inGuide()) nodeTable[name] = widget.weak_from_this();
}

Node* GuideManager::guideNode(std::string_view name) const {
    const auto found = nodeTable.find(name);
    return found == nodeTable.end() ? nullptr : found->second.lock().get();
}

// ---- Steps

void GuideManager::doGuide() {
    if (!inGuide()) return;
    constexpr int finished = 90, buttonsAppear = 21, furnaceAppears = 81;
    const int number = curStep();
    if (number >= finished) return finishGuide();
    const GuideStep* step = guideStep(number);
    if (!step) return;
    if (GameScene* home = gameScene(); home && number == buttonsAppear) home->showAllUi();
    if (GameScene* home = gameScene(); home && number == furnaceAppears) home->showDanlu();

    const Node* target = guideNode(step->target);
    if (!step->text.empty()) {
        showFullMask();
        NodeRef speech;
        if (step->next == finished)
            speech = make<GuideLastDialog>(session);
        else
            speech = make<GuideDialog>(session, step->text);
        maskLayer.lock()->add(speech);
    } else if (target && target->isOnStage()) {
        showMask(make<MaskLayer>(session.armatures, MaskLayer::rectOf(*target)));
    } else if (step->without) {
        session.model.guide.curStep = step->without;
        return doGuide();
    } else {
        return removeMask();  // the next call finds it
    }
    isWaiting = false;
    shownStep = number;
    session.model.guide.curStep = step->next;
}

void GuideManager::finishGuide() {
    session.model.guide.inGuide = false;
    removeMask();
    if (session.model.haveAward7() && session.panels.exists(Doors::DialogAward7))
        session.panels.popUIToRoot(Doors::DialogAward7);
}

// ---- Masks

void GuideManager::showMask(const NodeRef& mask) {
    removeMask();
    maskLayer = mask;
    engine().director.runningScene()->add(mask, MaskLayer::z);
}

void GuideManager::showFullMask() {
    if (!inGuide()) return;
    const auto mask = make<MaskLayer>(session.armatures, Rect{-100, -100, 5, 5}, 0);
    showMask(mask);
    isWaiting = true;
    constexpr float patience = 15;
    mask->after(patience, [this] {
        if (isWaiting) beginAgain();
    });
}

void GuideManager::removeMask() {
    isWaiting = false;
    if (const NodeRef mask = maskLayer.lock()) mask->removeFromParent();
}

// ---- Failures

void GuideManager::requestFailed(bool refused) {
    const NodeRef mask = maskLayer.lock();
    if (!inGuide() || !isWaiting || !mask || !mask->isOnStage()) return;
    if (refused)
        beginAgain();
    else
        pointAgain();
}

// At what the player has tapped, unless something has opened over it since.
void GuideManager::pointAgain() {
    removeMask();
    const GuideStep* step = guideStep(shownStep);
    const Node* target = step ? guideNode(step->target) : nullptr;
    if (!target || !engine().input.reaches(*target)) return beginAgain();
    session.model.guide.curStep = shownStep;
    doGuide();
}

// The server may be further than it could tell: its answer was lost. What it doesn't allow twice is left for
// the next sign-in.
void GuideManager::beginAgain() {
    constexpr int mostRefusals = 2;
    isWaiting = false;
    const auto goOn = [this, letsGo = ++refusals >= mostRefusals] {
        goHome();
        if (letsGo) session.model.guide = {};
    };
    session.net.sendMessage(Cmd::EXERCISE_SYS,
                            {.succ = [goOn](const Reply&) { goOn(); },
                             .timeOut = goOn,
                             .refused = [goOn](int) { goOn(); },
                             .notWarning = true},
                            session);
}
