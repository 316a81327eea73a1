#include "shell/base_layer.hpp"

#include "shell/anim_utils.hpp"

BaseLayer::BaseLayer(Session& session, const std::string& layout) : BaseUI(session, layout) {
    if (Node* found = root->childByName("backdrop")) {
        const NodeRef ground = found->shared_from_this();
        ground->removeFromParent();
        add(ground, -1);
    }
}

void BaseLayer::onEnter() {
    BaseUI::onEnter();
    root->stopActions();
    root->setPosition(0, 0);
    comeIn();
}

void BaseLayer::comeIn() {
    AnimUtils::runInAnim(nullptr, *root, [this] { onOpened(); });
}

void BaseLayer::runOutAnim(const std::function<void()>& ended) {
    if (!isOnStage()) return ended();
    root->stopActions();
    AnimUtils::runOutAnim(nullptr, *root, ended);
}
