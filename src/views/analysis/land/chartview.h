// "Přehledy": the valued land by its kinds, as a table and as a pie.
#pragma once

#include "toolkit/forms/formview.h"
#include "toolkit/frame/documentview.h"

class PieChart;
class Pozemky_Sum_Druh_GridCtrl;

class View_Prehledy : public MyFormView, public DocumentView {
    Q_OBJECT

public:
    static constexpr const char *kind = "Prehledy";

    explicit View_Prehledy(QWidget *parent = nullptr);

    void refresh() override;

private:
    Pozemky_Sum_Druh_GridCtrl *kinds;
    PieChart *chart;
};
