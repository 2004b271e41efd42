// Mail that the program's server sends for its user. The program leaves a folder below "EMAIL" there, with the attachment
// and the file "Email.xml", and the server's mail service takes it up once that file is complete:
//
//     EmailInfo email;
//     ComposeEmailText(email, *g_Posudek.head, "klient@example.cz", ExtractFileName(pdf));
//     email.send_mode = EmailInfo::ToRecipient;
//     runJob({...}, [&](Progress2 &job) { job.result = UploadEmailRequest(email, pdf, workFolder, job, &reason); });
#pragma once

#include "valuation/reportauthor.h"

class Progress2;
struct PosudekHead;

struct EmailInfo {
    static constexpr const char *element = "Email";
    static std::span<const Field> fields();

    enum Mode : quint32 { ToRecipient = 1, ToSupport = 10 };

    quint32 licence = 0; // the user's number at the server
    Text<101> jmeno;     // of the sender
    Text<50> email_from; // where answers go
    Text<200> email_subject;
    Text<4000> email_body;
    quint32 send_mode = 0;
    Text<80> email_to;
    Text<2000> info; // the valuer's note for the support
    Text<60> attach1;
    Text<60> attach2; // never used
};

// False while the services file lacks what mail needs; the user is told what. Unless the user types the recipient's
// address, it is one of the settings: the item's name and the address.
bool checkEmailSettings(const QString &caption, const QString &recipientItem = {}, const QString &recipient = {});
// Whether the server sends mail to this address.
bool isEmailAddress(const QString &address);
// The name under which a file is attached: its own, or with a shorter stem where the request has no room for it.
QString attachmentName(const QString &fileName);

// Fills the request but for send_mode. The note `info` goes into the text, so it is set before. Answers go to the
// program's user, whoever is the author.
void ComposeEmailText(EmailInfo &email, const PosudekHead &valuation, const QString &recipient,
                      const QString &attachedFile = {}, const ReportAuthor &author = {});

// Leaves the request on the server, "Email.xml" last. 1: done; −1: no connection; −2: the request's folder could not be
// created; −3: nor the attachment be uploaded, or −4 "Email.xml". error tells people why. The work folder is as before.
int UploadEmailRequest(const EmailInfo &email, const QString &attachedFile, const QString &workFolder, Progress2 &job,
                       QString *error = nullptr);
