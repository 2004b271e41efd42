// Finds a row again after its grid was filled anew. Rows with ids are known by them. Most records have none and move
// when their list grows, so these are known by what their rows show.
#pragma once

#include "toolkit/grid/row.h"

#include <deque>

bool showTheSame(const GridRow &a, const GridRow &b);

// Where the row stands now; -1 when it is gone, or can't be told from others.
int findAgain(int row, const std::deque<GridRow> &before, const std::deque<GridRow> &now);
