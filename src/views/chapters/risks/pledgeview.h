// The chapter "Zástavy": who holds pledges on the valued properties and in which rank, and how that is to be printed.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"
#include "valuation/open/pledges.h"

class Grid;
class Shell;

class View_Insolvence : public MyFormView, public DocumentView {
    Q_OBJECT
public:
    static constexpr char kind[] = "Zastavy";

    View_Insolvence();

    // Takes the pledges from the sheets and the values from the cards again; the selected creditor stays.
    void refresh() override;
    void OnActivateView(bool active) override;

protected:
    void OnDataChanged(int id) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void addCreditors();
    void addProperties();
    void FillPropertyGrid();
    void shareHeight();

    ZastavyModel model;
    ZastavyModel::Filter filter = ZastavyModel::AllProperties;
    Grid *creditors = nullptr, *properties = nullptr;
};

void installPledges(Shell &shell);
