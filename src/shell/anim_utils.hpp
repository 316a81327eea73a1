#pragma once

#include <functional>

#include "engine/ui/image.hpp"
#include "engine/ui/label.hpp"
#include "engine/ui/list_view.hpp"
#include "shell/armature_manager.hpp"

// The motions that give all screens one look. They run on the given node and end with it; a callback may be
// absent.
namespace AnimUtils {

using Callback = std::function<void()>;

// ---- Marks that call the player. Each starts afresh when it runs already.

void showBallAnim(Node& node, float y);         // hops, resting at this height
void showNewAnim(Node& node, float scale = 1);  // pulses
void showFadeAnim(Node& node);                  // blinks
void hideBallAnim(Node& node);                  // ends any of them

// ---- Single steps

// Both end at a scale of 1: what shall be smaller or larger has a size of its own.
void hop(Node& node);   // a number has changed, or a mark was set
void land(Node& node);  // the thing that a dialog is about
void turn(Node& rays);  // slowly, without end
void bob(Node& thing);  // up and down within its parent, without end
// A number runs to its new value, in whole steps.
void count(Label& label, double from, double to, const std::string& sign = "", float wait = 0,
           const std::string& unit = "");
// What has just been gained rises from there, and is gone.
void riseFrom(Node& thing, const std::string& gain);

// ---- Screens and dialogs

// Full screens slide in from the left, to where they stand, and out to the right. What lies behind them, if
// given, fades along.
void runInAnim(Node* fade, Node& panel, Callback done = {});
void runOutAnim(Node* fade, Node& panel, Callback done = {});
void runInWindowScaleAnim(Node& window, Callback done = {});
void runOutWindowScaleAnim(Node& window, Callback done = {});

// ---- Lists

// The rows in view of a new list appear one after the other; `index` counts from 0.
void runListItemFadeInAnim(Node& row, int index);
// The first `count` rows slide in from the right, one after the other.
void runListViewAction(ListView& list, int count);
// The same for the cells in view, and their way out.
void runInTableViewTopAction(TableView& table, int count, Callback done = {});
void runOutTableViewTopAction(TableView& table, int count, Callback done = {});

// ---- What is given comes to light bit by bit: numbers grow, then things pop in.

void countTo(Label& label, int value, const std::string& sign = "");
void popIn(Node& thing, int place);  // the first has place 0

// ---- Effects on the running scene

// A reward flies up and into the bag; from the middle of the screen, unless it is to start where it is.
void flyToBag(NodeRef node, bool keepPosition = false, int z = 100);
// The burst when a task is done.
void showTaskOverAnim(ArmatureManager& armatures);
// The player has reached a new level.
void showLevelUpAnim(ArmatureManager& armatures, std::function<void()> over);

}  // namespace AnimUtils
