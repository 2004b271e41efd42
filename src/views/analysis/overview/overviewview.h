// "Přehled": all valued properties with all their values in one table, under the boxes that choose its columns.
#pragma once

#include "toolkit/forms/form.h"
#include "toolkit/frame/documentview.h"

class NemPrehled_GridCtrl;
class Shell;

class View_NemPrehled : public QWidget, public DocumentView {
    Q_OBJECT
public:
    static constexpr char kind[] = "Prehled";

    View_NemPrehled();

    void refresh() override;
    NemPrehled_GridCtrl &table() const { return *grid; }

private:
    void addPropertyBoxes();
    void addStateBoxes(bool future);
    void addButtons();
    void OnDataChanged(int id);

    void OnExportExcel();
    void OnExportWord();
    void OnSubjectMenu(const QPoint &place);

    Form propertyBoxes, stateBoxes, buttons;
    FormRange futureBoxes;
    NemPrehled_GridCtrl *grid;
};

void installOverview(Shell &shell);
