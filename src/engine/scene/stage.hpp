#pragma once

#include <array>
#include <vector>

#include "engine/scene/node.hpp"

// What the running scene's nodes share: who has timers, actions or animations to run, what was removed in
// this frame, and whether anything has to be drawn anew.
class Stage {
public:
    void runTimers(double seconds) { each(&Node::runTimers, seconds); }
    void runActions(double seconds) { each(&Node::runActions, seconds); }
    void animate(double seconds);
    // Lets go of the nodes that were removed in this frame.
    void endFrame();

    // Draws two trees, the second in front, into the list. Either may be missing. False when nothing has
    // changed since the last time.
    bool draw(Node* back, Node* front);
    const DrawList& drawList() const { return list; }

    void activate(Node& node);
    void deactivate(Node& node);
    void keepUntilFrameEnds(NodeRef node) { removed.push_back(std::move(node)); }
    void markChanged() { changed = true; }

private:
    void each(void (Node::*step)(double), double seconds);

    std::vector<Node*> active;
    std::vector<NodeRef> removed;
    std::array<Node*, 2> lastRoots{};
    DrawList list;
    bool changed = true;
    bool holes = false;
};
