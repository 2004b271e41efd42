// The dialog "Export dat pro Českou spořitelnu" makes the archive that the valuer hands over to the bank.
#pragma once

#include "toolkit/forms/dialog.h"

class Export_CS_Dlg : public MyDialog {
    Q_OBJECT

public:
    explicit Export_CS_Dlg(QWidget *parent = nullptr);
    // Keeps what was chosen.
    void reject() override;

private:
    void OnDataChanged(int id) override;
    void exportData();
};
