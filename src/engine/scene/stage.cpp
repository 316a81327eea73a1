/*
 * Runs the active nodes' work in list order and redraws only when something changed or the roots
 * differ. A node that leaves the list just blanks its slot, so loops under way and the other
 * nodes' indices stay valid. endFrame() then closes the gaps and renumbers.
 */
#include "engine/scene/stage.hpp"

void Stage::activate(Node& node) {
    node.activeIndex = int(active.size());
    active.push_back(&node);
}

void Stage::deactivate(Node& node) {
    active[size_t(node.activeIndex)] = nullptr;
    node.activeIndex = -1;
    holes = true;
}

void Stage::each(void (Node::*step)(double), double seconds) {
    const size_t count = active.size();  // who joins meanwhile starts in the next frame
    for (size_t i = 0; i < count; ++i)
        if (active[i]) (active[i]->*step)(seconds);
}

void Stage::animate(double seconds) {
    const size_t count = active.size();
    for (size_t i = 0; i < count; ++i)
        if (active[i] && active[i]->animates) active[i]->animate(seconds);
}

void Stage::endFrame() {
    if (holes) {
        std::erase(active, nullptr);
        for (size_t i = 0; i < active.size(); ++i) active[i]->activeIndex = int(i);
        holes = false;
    }
    // A destructor may remove further nodes.
    const std::vector<NodeRef> gone = std::move(removed);
    // Empties the list before `gone` is destroyed on return, so nodes that those destructors add
    // wait for the next endFrame().
    removed.clear();
}

bool Stage::draw(Node* back, Node* front) {
    const std::array roots{back, front};
    if (!changed && roots == lastRoots) return false;
    changed = false;
    lastRoots = roots;
    list.clear();
    for (Node* root : roots)
        if (root) root->draw(list, {}, 255, std::nullopt, false);
    return true;
}
