// The columns of the table in which a building's volume is worked out storey by storey.
#pragma once

class CardTab;
class Grid;
class RowCommands;
struct DKarta_Prostor;

void setStoreyColumns(Grid &grid, CardTab &tab, RowCommands &rows);
// Shows those that the building needs.
void showStoreyColumns(Grid &grid, const DKarta_Prostor &space);
