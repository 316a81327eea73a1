#include "guide/guide_manager.hpp"

#include "shell/mask_layer.hpp"
#include "shell/session.hpp"

bool GuideManager::inGuide() const { return session.model.guide.inGuide; }
int GuideManager::curStep() const { return session.model.guide.curStep; }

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
