#pragma once

#include <functional>

#include "engine/ui/list_view.hpp"

// Makes a list show `count` copies of its template, one more in each frame, so that a long list halts
// nothing. Filling it again begins anew. Those in view fade in one after the other, unless it `fades` no
// rows.
void fillRows(ListView& list, int count, std::function<void(int index, Node& row)> fill, bool fades = true);
// Fills a list that may be in use anew, at once: it stays where it is.
void refillRows(ListView& list, int count, const std::function<void(int index, Node& row)>& fill);
// Lets a row fade in, if it is seen at the start of the list.
void fadeRowIn(const ListView& list, int index);

// What a tap on a row does. The row gives way under the finger and shows its "lightImg", if it has one.
void onRowTap(ListView& list, std::function<void(int index)> action);

// Unfolds the list's tip below the row that was touched last, with what can be done to it: the row shows that
// it is "chosen", and the buttons pop up. None when the tip was open there, and closes.
Node* openRowTip(ListView& list);
// Only the row above the open tip shows that it is "chosen".
void markTipped(const ListView& list);

// The same for very long lists: a table of copies of `model`, of which only those in view exist. Nothing else
// shows the model from now on.
void fillTable(TableView& table, Node& model, float gap, std::function<int()> count,
               std::function<void(int index, Node& row)> fill);
// The copy that shows this record; none when it is out of view.
Node* tableRow(const TableView& table, int index);
