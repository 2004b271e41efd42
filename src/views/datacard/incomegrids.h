// The tables of the income tab, but for that of the expenses (expensegrid.h).
#pragma once

#include <QtGlobal>

#include <optional>

class CardTab;
class Grid;
class RowCommands;
struct DKarta_Vynosova;

// ---- these make a grid show and edit a list of the tab's card

void setLeasedColumns(Grid &grid, CardTab &tab, RowCommands &rows);
void setUnleasedColumns(Grid &grid, CardTab &tab, RowCommands &rows);
// Shows the coefficients that are switched on.
void showUnleasedColumns(Grid &grid, const DKarta_Vynosova &income);
void setUsualRentColumns(Grid &grid, CardTab &tab);
// Goes to the first usual rent that is missing, if any.
void enterMissingRent(Grid &grid);

// ---- the areas and incomes by category, which are only read

void SetupRatioGrid(Grid &grid);
// A parcel has no rooms to compare with, but its area. Rows that exceed it make their total red.
void FillRatioGrid(Grid &grid, const DKarta_Vynosova &income, std::optional<quint32> parcelArea);
