// "Výnosová - společné": the rate of capitalisation that all cards take, and the expenses that the buildings share.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class DKarta_VVydaje_GridCtrl;

class View_AnalyzaVynosHromadne : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "VynosHromadne";

    explicit View_AnalyzaVynosHromadne(QWidget *parent = nullptr);

    void OnActivateView(bool active) override;
    void refresh() override;

protected:
    void OnDataChanged(int id) override;

private:
    void addRate();
    void addExpenses();
    // Warns of expenses that lower no value.
    void showUnborne();

    DKarta_VVydaje_GridCtrl *grid;
    FormRange expenses;
};
