// The columns of the table in which a card's rooms and areas are entered.
#pragma once

class CardTab;
class Grid;
class RowCommands;
struct DKarta_Vymery;

// Makes the grid show and edit the areas of the tab's card.
void setAreaColumns(Grid &grid, CardTab &tab, RowCommands &rows);
// Shows those that the card's switches ask for.
void showAreaColumns(Grid &grid, const DKarta_Vymery &areas, bool isCompared);
