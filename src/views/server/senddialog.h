// Sends the report as PDF, alone or with its attachments, to an address that the user types.
#pragma once

#include "chapters/attachments.h"
#include "views/server/sendingdialog.h"

class SendDlg : public SendingDialog {
    Q_OBJECT
public:
    // The report has just been converted.
    explicit SendDlg(QWidget *parent = nullptr);

private:
    void sendOut();

    const ReportPdfNames files;
    decltype(EmailInfo::email_to) address;
    bool withAttachments = true;
};
