// Asks for the group, year, numbers and name of a valuation that is created, renamed or copied.
#pragma once

#include "toolkit/forms/dialog.h"
#include "valuation/open/valuationlist.h"

class PosudekNewDlg : public MyDialog {
    Q_OBJECT

public:
    enum Mode { New, Rename, Copy };
    // The identity of the valuation that is renamed or copied, which lies in the current group of g_PosudkyList.
    explicit PosudekNewDlg(Mode mode, const PosudekBase &identity = {}, QWidget *parent = nullptr);

    // What was entered, once the dialog was accepted; the chosen group is then the current one.
    const PosudekBase &identity() const { return entered; }
    bool hasNewNumber() const;

protected:
    void OnDataChanged(int id) override;
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void addGuide();
    void offerNumbers();
    void SuggestNumbers();
    void takeSuggestion(int id);
    void refuse(const std::vector<PosudekHead> &others);
    bool agrees(const QString &groupName) const;
    void OnConfirm();
    bool hasNewPlace() const;

    const Mode mode;
    const PosudekBase before;
    PosudekBase entered;
    ValuationNumbers next;          // free ones, offered for a new valuation or a copy
    int groupBefore = 0, group = 0; // places in the list of groups
};
