#include "guide/guide_manager.hpp"

#include "doors/events.hpp"
#include "doors/guide.hpp"
#include "doors/home.hpp"
#include "guide/guide_dialog.hpp"
#include "guide/guide_steps.hpp"
#include "net/cmd/practice.hpp"
#include "shell/game_scene.hpp"
#include "shell/mask_layer.hpp"

bool GuideManager::inGuide() const { return session.model.guide.inGuide; }
int GuideManager::curStep() const { return session.model.guide.curStep; }

// ---- Where the player stands

void GuideManager::initGuideData() {
    constexpr int pastGuide = 14;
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
    session.clouds.show([this] {
        isStuck = false;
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

// Whether a finger would reach it, were it not for the mask itself.
static bool canBeTapped(const Node* target, Node* mask) {
    if (!target || !target->isOnStage()) return false;
    if (mask) mask->setVisible(false);
    const bool reached = engine().input.reaches(*target);
    if (mask) mask->setVisible(true);
    return reached;
}

// ---- Steps

constexpr int finished = 90;

static NodeRef makeSpeech(Session& session, const GuideStep& step) {
    if (step.next == finished) return make<GuideLastDialog>(session);
    return make<GuideDialog>(session, step.text);
}

void GuideManager::doGuide() {
    if (!inGuide() || isStuck) return;
    const int number = curStep();
    if (number >= finished) return finishGuide();
    const GuideStep* step = guideStep(number);
    if (!step) return;
    if (GameScene* home = gameScene(); home && number == buttonsAppear) home->showAllUi();
    if (GameScene* home = gameScene(); home && number == furnaceAppears) home->showDanlu();

    if (isReady(*step))
        take(*step);
    else
        waitFor(*step);
}

bool GuideManager::isReady(const GuideStep& step) const {
    return !step.text.empty() || canBeTapped(guideNode(step.target), maskLayer.lock().get());
}

void GuideManager::take(const GuideStep& step) {
    if (!step.text.empty()) {
        showFullMask();
        maskLayer.lock()->add(makeSpeech(session, step));
    } else {
        const auto mask = make<MaskLayer>(session.armatures, MaskLayer::rectOf(*guideNode(step.target)));
        mask->onTap([this] { showFullMask(); });
        showMask(mask);
    }
    if (step.number / 10 > shownStep / 10) refusals = 0;  // another chapter
    isWaiting = false;
    shownStep = step.number;
    session.model.guide.curStep = step.next;
}

// Behind the full mask, whose patience is limited.
void GuideManager::waitFor(const GuideStep& step) {
    constexpr double mayStillCome = 1;
    showFullMask();
    maskLayer.lock()->onFrame([this, &step, waited = 0.](double seconds) mutable {
        waited += seconds;
        if (isReady(step)) return take(step);
        const GuideStep* other = waited > mayStillCome ? guideStep(step.without) : nullptr;
        if (other && isReady(*other)) take(*other);
    });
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
    if (!inGuide() || !mask || !mask->isOnStage()) return;
    if (refused)
        beginAgain();
    else if (isWaiting)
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

// The whole record of the player: the answer to what he did may have got lost.
static void askForRecord(Session& session, const std::function<void()>& told) {
    session.net.sendMessage(
        Cmd::EXERCISE_SYS,
        {.succ = [told](const Reply&) { told(); }, .failed = [told](int) { told(); }, .needed = true},
        session);
}

// What doesn't go on the second time either is left for the next sign-in.
void GuideManager::beginAgain() {
    constexpr int mostRefusals = 2;
    removeMask();
    isStuck = true;
    const int chapter = session.model.playerData.step;
    askForRecord(session, [this, chapter] {
        refusals = session.model.playerData.step == chapter ? refusals + 1 : 0;
        goHome();
        if (refusals >= mostRefusals) session.model.guide = {};
    });
}
