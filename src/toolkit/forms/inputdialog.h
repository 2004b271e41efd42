// Asks for one line of text:
//
//     InputDlg dialog("Nová analýza", "Název analýzy");
//     if (dialog.exec() == QDialog::Accepted) create(dialog.value);
#pragma once

#include "toolkit/forms/dialog.h"

class InputDlg : public MyDialog {
    Q_OBJECT
public:
    InputDlg(const QString &caption, const QString &prompt, QWidget *parent = nullptr);

    // For a password: what is typed shows as dots.
    void hideText();

    QString value; // empty unless the dialog was accepted

    void accept() override;
};
