// Sends the report with its attachments to Fio banka, once nothing is missing that the bank insists on:
//
//     SendFIODlg(&shell.window()).exec();
#pragma once

#include "views/server/sendingdialog.h"

class SendFIODlg : public SendingDialog {
    Q_OBJECT
public:
    explicit SendFIODlg(QWidget *parent = nullptr);

    // Checks the valuation and converts its report, and then shows the dialog with what came out, unless the user has
    // answered that nothing is to be done. When a setting is missing, he is only told so.
    int exec() override;

private:
    void checkData();
    bool preparePdf(); // false when the user wants nothing done
    void sendOut();

    QString pdf;  // the converted report
    QString copy; // the same under the name that the bank gets
};
