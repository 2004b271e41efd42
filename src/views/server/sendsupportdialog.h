// Sends the whole valuation, packed by the caller, to the program's maker together with the user's note.
#pragma once

#include "views/server/sendingdialog.h"

class SendSupportDlg : public SendingDialog {
    Q_OBJECT
public:
    explicit SendSupportDlg(const QString &archive, QWidget *parent = nullptr);

private:
    void sendOut();

    const QString archive;
    decltype(EmailInfo::info) note;
};
