// The conclusion of the open valuation: what all of it is worth, the known purchase price, and the appraiser's verdict.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class Grid;

class View_Zaver : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Zaver";

    explicit View_Zaver(QWidget *parent = nullptr);

    // Saves the conclusion when the user goes on to another view or closes this one.
    void OnActivateView(bool active) override;
    // Sums the data cards anew.
    void refresh() override;

private:
    void OnDataChanged(int id) override;
    Grid *addValueGrid(int id, const QString &name);
    void addPurchase();
    void addVerdict();
    void OnCheckPrintMenu();

    Grid *current = nullptr, *future = nullptr;
    FormRange purchase;
};
