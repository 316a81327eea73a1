#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "engine/scene/node.hpp"
#include "guide/node_name.hpp"

class Session;

// Walks a new player through the first taps. Screens take part in it like this, and need not know the steps:
// they register the widgets that it points at, cover the screen with the full mask when the player has tapped
// one, and call doGuide() when what comes next is ready to be tapped. Outside the guide all of it does
// nothing.
class GuideManager {
public:
    explicit GuideManager(Session& session) : session(session) {}

    // Works out where the signed-in player stands. Without the guide's own scene nobody is in the guide.
    void initGuideData();
    bool inGuide() const;
    int curStep() const;

    void registGuideNode(Node& widget, std::string_view name);
    // The latest widget of that name, if it still exists.
    Node* guideNode(std::string_view name) const;

    // Goes on to the next step, which ends the mask.
    void doGuide();
    // Keeps every touch away until the next step, or until removeMask().
    void showFullMask();
    void removeMask();

private:
    Session& session;
    std::map<std::string_view, std::weak_ptr<Node>> nodeTable;
    std::weak_ptr<Node> maskLayer;
};
