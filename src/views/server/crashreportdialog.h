// The dialog "Analýza chyby programu", in which the user decides what becomes of the dumps of earlier crashes.
#pragma once

#include "toolkit/forms/dialog.h"

class MiniDumpDlg : public MyDialog {
    Q_OBJECT

public:
    explicit MiniDumpDlg(const QStringList &dumps, QWidget *parent = nullptr);
    // Keeps the comment for the next time that the dumps are offered.
    void reject() override;

private:
    void send();
    void deleteDumps();

    QStringList dumps;
};
