#pragma once

#include "engine/ui/list_view.hpp"

// Makes a list hold so many rows: copies of its template come at the end, or rows leave there.
void updateListView(ListView& list, int count);

// Places the thumb of a list: the child "bar" of its sibling "bar_bg", which hides when there is nothing to
// scroll. Pulled past an end, the thumb gets shorter.
void updateBar(const ScrollView& list);
// Keeps doing so, also when rows come and go. It takes the list's scroll handler: who needs one of his own
// calls updateBar() there.
void followWithBar(ScrollView& list);
