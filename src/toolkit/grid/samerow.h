// Finds a row again after its grid was filled anew. Rows with ids are known by them. Most records have none and move
// when their list grows, so these are known by what their rows show, and never guessed among rows that look alike.
#pragma once

#include "toolkit/grid/row.h"

#include <deque>

// Whether two rows show the same values, and whether those agree that the user could have entered.
bool showTheSame(const GridRow &a, const GridRow &b);
bool haveTheSameInputs(const GridRow &a, const GridRow &b);

// Where the row stands now; -1 when it is gone, or can't be told from others. A row that shows other entries than before
// is another record, unless its change is expected.
int findAgain(int row, const std::deque<GridRow> &before, const std::deque<GridRow> &now, bool isChangeExpected);
// The same for a row that is only selected: its own place unless it has plainly moved, as when the list was sorted.
int followSelected(int row, const std::deque<GridRow> &before, const std::deque<GridRow> &now);
