#pragma once

#include <functional>

#include "engine/ui/list_view.hpp"

// Makes a list show `count` copies of its template, one more in each frame, so that a long list halts
// nothing. Filling it again begins anew. The first rows fade in one after the other, as many as `fades` says.
void fillRows(ListView& list, int count, std::function<void(int index, Node& row)> fill, int fades = 5);

// What a tap on a row does. The row gives way under the finger and shows its "lightImg", if it has one.
void onRowTap(ListView& list, std::function<void(int index)> action);
