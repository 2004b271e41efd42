// Who worked on the expert's opinion of the open valuation, why advisers were called in, and for what fee.
#pragma once

#include "toolkit/forms/dialog.h"

class ZPZpracovateleDlg : public MyDialog {
    Q_OBJECT

public:
    explicit ZPZpracovateleDlg(QWidget *parent = nullptr);

    // However the dialog is left, it keeps and saves what was entered.
    void done(int result) override;

private:
    void OnDataChanged(int id) override;
    void addPersons();
    void OnAddPerson();
};
