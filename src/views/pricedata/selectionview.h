// The tab in which the user chooses the territories and years whose recorded sales he wants, sees what of them he has,
// orders the rest, and loads them. What he has chosen outlives the window.
#pragma once

#include "pricedata/selectioncommands.h"
#include "toolkit/forms/formview.h"

class CommandHandlers;
class Grid;
class ObecTreeCtrl;

class View_CenoveUdajeSel : public MyFormView {
    Q_OBJECT

public:
    explicit View_CenoveUdajeSel(const CommandHandlers &program, QWidget *parent = nullptr);

    // Looks into the cache again.
    void refresh();

signals:
    // There are new records to browse.
    void loaded();

protected:
    void OnDataChanged(int id) override;

private:
    void addYears();
    void addDistricts();
    void addTree();
    void addSummary();
    void addValuationPlaces();

    // A button's action: lets the command change the tree, then shows it.
    std::function<void()> changing(std::function<void()> command);
    void showSelection();
    void FillDistrictList();
    void ShowSelectionSummary();
    void takeDistrictTick(int row);
    void addPlaceByName();
    void OnOrderMissing();

    const CommandHandlers &program;
    PriceDataSelection &selection = g_PriceDataSelection;
    TerritoryTree tree{selection};
    std::map<quint32, bool> years; // ticked or not
    std::vector<ListedDistrict> districts;
    Grid *districtList;
    ObecTreeCtrl *treeCtrl;
    FormRange valuationPlaces;
};
