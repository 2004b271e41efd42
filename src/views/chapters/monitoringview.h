// The identification and the main figures of the open valuation, as the monitoring of a bank's client reports them.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class FactList;

class View_Monitor : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Monitor";

    explicit View_Monitor(QWidget *parent = nullptr);

    // Saves the figures when the user goes on to another view or closes this one.
    void OnActivateView(bool active) override;
    // Takes the identification anew from what is valued.
    void refresh() override;

private:
    void OnDataChanged(int id) override;

    void addIdentification();
    void addFigures();

    FactList *place = nullptr;
};
