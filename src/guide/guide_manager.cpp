#include "guide/guide_manager.hpp"

#include "doors/guide.hpp"
#include "shell/mask_layer.hpp"
#include "shell/session.hpp"

bool GuideManager::inGuide() const { return session.model.guide.inGuide; }
int GuideManager::curStep() const { return session.model.guide.curStep; }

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

void GuideManager::registGuideNode(Node& widget, std::string_view name) {
    if (inGuide()) nodeTable[name] = widget.weak_from_this();
}

Node* GuideManager::guideNode(std::string_view name) const {
    const auto found = nodeTable.find(name);
    return found == nodeTable.end() ? nullptr : found->second.lock().get();
}

void GuideManager::doGuide() {
    if (inGuide()) removeMask();
}

void GuideManager::showFullMask() {
    if (!inGuide()) return;
    removeMask();
    const auto mask = make<MaskLayer>(session.armatures, Rect{-100, -100, 5, 5}, 0);
    maskLayer = mask;
    engine().director.runningScene()->add(mask, MaskLayer::z);
}

void GuideManager::removeMask() {
    if (const NodeRef mask = maskLayer.lock()) mask->removeFromParent();
}
