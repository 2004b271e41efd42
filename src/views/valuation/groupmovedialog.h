// Asks to which group several valuations are to be moved. It is the only question: the answer is the group.
#pragma once

#include "toolkit/forms/dialog.h"
#include "valuation/identity.h"

class GroupMoveDialog : public MyDialog {
    Q_OBJECT

public:
    // They lie in the current group of g_PosudkyList.
    explicit GroupMoveDialog(const std::vector<PosudekBase> &valuations, QWidget *parent = nullptr);

    // The chosen group's name, once the dialog was accepted.
    QString group() const;

protected:
    void OnDataChanged(int id) override;

private:
    const int groupBefore;
    int chosen; // places in the list of groups
    FormItem *moveButton = nullptr;
};
