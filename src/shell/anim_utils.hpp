#pragma once

#include <functional>

#include "engine/ui/list_view.hpp"

// The motions that give the whole game one look. They run on the node that they move, and end with it.
namespace AnimUtils {

// Full screens slide in from the left, to where they stand, and out to the right. `fades` may be none.
void runInAnim(Node* fades, Node& panel, std::function<void()> ended = {});
void runOutAnim(Node* fades, Node& panel, std::function<void()> ended = {});

// Dialogs pop open and shut.
void runInWindowScaleAnim(Node& window, std::function<void()> ended = {});
void runOutWindowScaleAnim(Node& window, std::function<void()> ended = {});

// The visible cells of a table come in from the right one after another, and leave there, the last one first.
// What moves is a cell's child with this tag.
inline constexpr int cellContentTag = 9;
void runInTableViewTopAction(TableView& table, int count, std::function<void()> ended = {});
void runOutTableViewTopAction(TableView& table, int count, std::function<void()> ended = {});

// A mark that hops on its button, at this height.
void showBallAnim(Node& mark, float y);
void hideBallAnim(Node& mark);

}  // namespace AnimUtils
