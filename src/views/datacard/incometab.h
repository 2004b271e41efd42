// The tab of the income method: leases, unleased areas at usual rents, losses and expenses, and the capitalisation.
#pragma once

#include "views/datacard/cardtab.h"

class DKarta_VVydaje_GridCtrl;

class View_DKarta_Vynos : public CardTab {
public:
    View_DKarta_Vynos(const CardKey &key, QWidget *parent);

    int roomForHelp() const override { return 1600; }

private:
    DKarta_Vynosova &income() const { return part<DKarta_Vynosova>(); }

    template <class Row>
    RowCommands *addSourceCommands(Grid *grid, std::vector<Row> DKarta_Vynosova::*list, const QString &emptyText);
    void addSortButton(int id, bool (DKarta_Vynosova::*sort)());
    void addLeased();
    void addUnleased();
    void addUsualRents();
    void addRatios();
    void addIncome();
    void addExpenses();
    void addCapitalisation();
    void addSensitivity();
    void addComment();
    void addIndexationHelp();

    void OnFillNepronajate();
    void OnClearNepronajate();
    void OnCenyLock();
    void OnSensitivitySelChanged();

    void calculate() override;
    void showCard() override;
    void FillSensitivityGrid();
    void showRent();

    std::vector<DKarta_Vymera_Cena> formerRents; // of categories that no unleased row has any more
    Grid *leased = nullptr, *unleased = nullptr, *rents = nullptr, *ratios = nullptr, *sensitivity = nullptr;
    FormItem *rent = nullptr; // of the lease that the user works in
    DKarta_VVydaje_GridCtrl *expenses = nullptr;
};
