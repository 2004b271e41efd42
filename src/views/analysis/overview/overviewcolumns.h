// How the overview's table shows the facts and values of a property.
#pragma once

#include "analysis/overview/columns.h"
#include "analysis/overview/overview.h"
#include "toolkit/grid/column.h"

// Above the values of a group.
QString headingOf(ValueGroup group, bool future);

// All of them, in the order of analysis/overview/columns.h.
std::vector<GridColumn<OverviewRow>> overviewColumns();
