// Creates a group of valuations: a folder of its own with a description.
#pragma once

#include "toolkit/forms/dialog.h"

class PosudekGroupDlg : public MyDialog {
    Q_OBJECT

public:
    explicit PosudekGroupDlg(QWidget *parent = nullptr);

    // The new group's name, once the dialog was accepted.
    QString name() const { return groupName->trimmed(); }

protected:
    void OnDataChanged(int id) override;

private:
    void OnConfirm();

    Text<21> groupName;
    Text<100> description;
};
