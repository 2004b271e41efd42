// The methodology of the open valuation: which methods are used, which one gives the result, and how prices are rounded.
// Every change reaches the data cards at once.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class View_Metodika : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Metodika";

    explicit View_Metodika(QWidget *parent = nullptr);

    // Saves the methodology when the user goes on to another view or closes this one.
    void OnActivateView(bool active) override;
    void refresh() override { form.DataToControls(); }

private:
    void OnDataChanged(int id) override;

    void addResults();
    void addMethods();
    void addRounding();
    void addCoefficients();
    void addExchangeRate();
    void addSwitches();
    void showSections();

    FormRange methods, cardValues; // what a developer's project, which has no data cards, does without
};
