// The table of an owner's expenses: those of a card, or the central ones of the valuation. It works out nothing.
//
//     auto *grid = new DKarta_VVydaje_GridCtrl([]() -> auto & { return g_Posudek.metodika->VynosNaklady.Vydaje; });
//     grid->addButton(form);
//     form.add({}, grid).fill();
//     connect(grid, &Grid::edited, ...);      // also after rows were added or deleted
#pragma once

#include "toolkit/grid/grid.h"
#include "toolkit/grid/rowcommands.h"
#include "valuation/methodology.h"

struct DKarta_VynosVydaje;

class DKarta_VVydaje_GridCtrl : public Grid {
public:
    using LookUp = std::function<std::vector<DKarta_VynosVydaje> &()>;
    explicit DKarta_VVydaje_GridCtrl(LookUp expenses);

    // The button that adds a row, and offers the usual lists while there is none.
    FormItem &addButton(Form &form, int id = 0);
    // Nothing can be changed in a locked table. It shows so once it is refreshed.
    void setLocked(bool locked);
    // Marks the expenses in per cent of the reproduction value while that is 0.
    void setReproductionValue(std::function<double()> value) { reproductionValue = std::move(value); }

private:
    void SetupColumns();
    void AddRow();
    void removeRow(int row);

    const LookUp expenses;
    std::function<double()> reproductionValue;
    RowCommands *commands;
    QWidget *menuPlace = this;
    bool isLocked = false;
};
