// The conclusion of the open valuation: what all of it is worth, the known purchase price, and the appraiser's verdict.
#pragma once

#include "chapters/conclusionvalues.h"
#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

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
    struct State {
        const char *heading;
        int firstId; // of the price; the methods' values follow
        bool isFuture;
        ConclusionValues values = {};
    };

    void OnDataChanged(int id) override;
    void addValues(State &state);
    void addPurchase();
    void addVerdict();
    void showValues(State &state);

    State current{"Současná cena", 5000, false}, future{"Budoucí cena", 5100, true};
    FormRange purchase;
};
