// The user's ready texts of one field: takes one, changes, adds and deletes them.
#pragma once

#include "toolkit/forms/dialog.h"

struct UserTextData;

class UserTextDlg : public MyDialog {
    Q_OBJECT
public:
    UserTextDlg(UserTextData &data, const QString &key, int maxLength, QWidget *parent);

    // The text that the user took, when the dialog was accepted.
    const QString &chosen() const { return taken; }

private:
    void fill();
    void addRow(int position);
    void take(int position);
    void remove(int position);

    UserTextData &data;
    int maxLength;
    QWidget *rows = nullptr;
    QVBoxLayout *place;
    QString taken;
};
