#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "engine/scene/node.hpp"
#include "guide/node_name.hpp"

struct GuideStep;
class Session;

// Walks a new player through the first taps: see guide_steps.hpp. Screens take part in it like this, and need
// not know the steps: they register the widgets that it points at, and call doGuide() when the player has
// done what he was asked to. The guide then waits until the next target can be seen and tapped, however long
// the server takes. Outside the guide all of it does nothing.
//
// Nobody stays behind the full mask: when a request gets lost, the guide points at the last target again;
// when one is refused or nothing comes at all, the chapter begins anew.
class GuideManager {
public:
    explicit GuideManager(Session& session) : session(session) {}

    // Works out where the signed-in player stands. Without the guide's own scene nobody is in the guide.
    void initGuideData();
    bool inGuide() const;
    int curStep() const;
    // Up to this page the opening film has been seen on this device.
    void saveCartoon(int page);
    // Into the home, to the chapter that the server knows of.
    void goHome();

    void registGuideNode(Node& widget, std::string_view name);
    // The latest widget of that name, if it still exists.
    Node* guideNode(std::string_view name) const;

    // Takes the next step, as soon as that is possible.
    void doGuide();
    // Keeps every touch away until the next step, or until removeMask().
    void showFullMask();
    void removeMask();

    // The road to the server tells of each request that got lost or was refused.
    void requestFailed(bool refused);

private:
    bool isReady(const GuideStep& step) const;
    void take(const GuideStep& step);
    void waitFor(const GuideStep& step);
    void showMask(const NodeRef& mask);
    void pointAgain();
    void beginAgain();
    void finishGuide();

    Session& session;
    std::map<std::string_view, std::weak_ptr<Node>> nodeTable;
    std::weak_ptr<Node> maskLayer;
    int shownStep = 0;       // what the player was last asked to do
    bool isWaiting = false;  // he has done it, and sees the full mask
    bool isStuck = false;    // and the chapter is about to begin anew
    int refusals = 0;
};
