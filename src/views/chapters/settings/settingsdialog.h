// A dialog that changes a copy of some of the program's settings, with the buttons "Uložit" and "Zpět".
#pragma once

#include "toolkit/forms/dialog.h"

class SettingsDialog : public MyDialog {
    Q_OBJECT

public:
    // Asks before changes are dropped.
    void reject() override;

protected:
    // When the file of the settings can't be written, the user is told, and the dialog only shows them.
    SettingsDialog(const QString &title, const QString &path, QWidget *parent);

    // Adds the buttons and shows the data; the last thing that a constructor does.
    void finish();

    virtual bool isChanged() const = 0;
    // False keeps the dialog open.
    virtual bool save() = 0;

    const bool isEditable;
};
