// "Pozemky": all valued land with its sums, the prices of farmland and the cost prices, and the two commands that carry
// these into the cards.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"
#include "views/analysis/land/landgrids.h"

class View_Pozemky : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Pozemky";

    explicit View_Pozemky(QWidget *parent = nullptr);

    void OnActivateView(bool active) override;
    void refresh() override;

protected:
    void OnDataChanged(int id) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void shareHeight();
    void addParcels();
    void addSums();
    void addFarmland();
    void UpdateLayout();
    void fillGrids();

    LandFilter filter;
    Pozemky_GridCtrl *parcels = new Pozemky_GridCtrl;
    Pozemky_Sum_Druh_GridCtrl *kinds = new Pozemky_Sum_Druh_GridCtrl;
    Pozemky_Sum_ZPF_GridCtrl *classes = new Pozemky_Sum_ZPF_GridCtrl;
    Pozemky_Sum_BPEJ_GridCtrl *soils = new Pozemky_Sum_BPEJ_GridCtrl;
    Pozemky_Ceny_GridCtrl *prices = new Pozemky_Ceny_GridCtrl;
    FormRange farmland;
};
