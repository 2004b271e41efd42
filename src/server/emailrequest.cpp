#include "server/emailrequest.h"

#include "foundation/files.h"
#include "foundation/net/services.h"
#include "foundation/user.h"
#include "server/programserver.h"
#include "valuation/order.h"

#include <QDateTime>
#include <QFile>
#include <QRegularExpression>

std::span<const Field> EmailInfo::fields()
{
    static constexpr Field table[] = {
        field<&EmailInfo::licence>("licence"),       field<&EmailInfo::jmeno>("jmeno"),
        field<&EmailInfo::email_from>("email_from"), field<&EmailInfo::email_subject>("email_subject"),
        field<&EmailInfo::email_body>("email_body"), field<&EmailInfo::send_mode>("send_mode"),
        field<&EmailInfo::email_to>("email_to"),     field<&EmailInfo::info>("info"),
        field<&EmailInfo::attach1>("attach1"),       field<&EmailInfo::attach2>("attach2"),
    };
    return table;
}

bool checkEmailSettings(const QString &caption, const QString &recipientItem, const QString &recipient)
{
    if (!checkProgramServer(caption))
        return false;
    QStringList missing;
    if (services().userNumber == 0)
        missing += "UserNumber";
    if (services().noReplyMail.isEmpty())
        missing += "NoReplyMail";
    if (recipient.isEmpty() && !recipientItem.isEmpty())
        missing += recipientItem;
    if (!missing.isEmpty())
        user::warn("V souboru Config_Services.xml ve společném adresáři CFG chybí nastavení:\r\n\r\n"
                       + missing.join("\r\n"),
                   caption);
    return missing.isEmpty();
}

bool isEmailAddress(const QString &address)
{
    // Words of letters and digits, joined by single hyphens, full stops, underscores and plus signs; then a domain with a
    // full stop in it, but neither at its beginning nor two in a row.
    static const QRegularExpression form(R"(\A[\p{L}\p{Nd}]+([-._+][\p{L}\p{Nd}]+)*)"
                                         R"(@(?=[^.]+\.)(?!.*\.\.)(?!.*[()<>@,;:\\"\[\]])[!-~]+\z)");
    return address.contains(form);
}

QString attachmentName(const QString &fileName)
{
    const qsizetype dot = fileName.lastIndexOf('.');
    const QString extension = dot < 0 ? QString() : fileName.mid(dot);
    return cutText(fileName.chopped(extension.size()), decltype(EmailInfo::attach1)::maxLength - extension.size())
           + extension;
}

// ---- the text

// "12/2026": the numbers that the valuation has, and its year.
static QString valuationNumber(const PosudekBase &valuation)
{
    QString text;
    for (const quint32 number : {valuation.cislo1, valuation.cislo2})
        if (number != 0)
            text += QString::number(number) + '/';
    return text + QString::number(valuation.rok);
}

static QString senderName()
{
    const UserIdentity &sender = g_UserIdentity;
    if (!sender.spolecnost.isEmpty() || (sender.jmeno.isEmpty() && sender.prijmeni.isEmpty()))
        return sender.spolecnost;
    return *sender.jmeno + ' ' + *sender.prijmeni;
}

static QString bankOrder(const PosudekHead &valuation)
{
    QString text = "PRO BANKU:  " + valuation.banka;
    if (!valuation.banka_ID.isEmpty())
        text += "\r\nIdentifikace banky:    " + valuation.banka_ID;
    return text + "\r\n" + valuation.banka_poradce + "  " + valuation.banka_poradce_email + "  "
           + valuation.banka_poradce_telefon;
}

// A paragraph below its heading; nothing without a text.
static QString block(const QString &heading, const QString &text, const QString &end = {})
{
    return text.isEmpty() ? QString() : heading + "\r\n" + QString(36, '-') + "\r\n" + text + "\r\n" + end + "\r\n";
}

void ComposeEmailText(EmailInfo &email, const PosudekHead &valuation, const QString &recipient,
                      const QString &attachedFile, const ReportAuthor &author)
{
    const UserIdentity &sender = g_UserIdentity;
    email.licence = services().userNumber;
    email.jmeno = senderName();
    email.email_from = sender.email;
    email.email_to = recipient;
    email.attach1 = attachmentName(attachedFile);
    email.email_subject = QString("Ocenění MerixCORE:  %1  %2").arg(valuationNumber(valuation), valuation.nazev);

    const QString wideLine = QString(61, '-') + "\r\n";
    const QString user = "Licence " + services().userNumberText() + "\r\n" + sender.FormatNameAndAddress({}, false),
                  userIs = author.isAnother ? "toho, kdo ocenění posílá" : "odhadce";
    email.email_body =
        QString("Odpovídejte na adresu %3: %1 \r\nEmailová adresa odesílatele <%2> nepřijímá žádnou poštu.\r\n"
                "(Odesílání jménem serveru je nutné z důvodu kontroly SPF záznamů a zabraňuje odmítnutí pošty "
                "příjemcem)\r\n")
            .arg(email.email_from, services().noReplyMail, userIs)
        + wideLine + "\r\n" + block("Informace od " + userIs + ':', email.info, QString(36, '-') + "\r\n")
        + email.email_subject + "\r\n\r\n"
        + (valuation.Nazev_dlouhy.isEmpty() ? QString() : valuation.Nazev_dlouhy + "\r\n\r\n")
        + block("Ocenění posílá:", author.isAnother ? user : QString())
        + block("Autor ocenění (odhadce):", author.isAnother ? author.identity.FormatNameAndAddress({}, false) : user)
        + block("Objednatel ocenění:", valuation.objednatel.FormatText())
        + block("Objednávka (identifikace):", isForBank(valuation) ? bankOrder(valuation) : QString())
        + block("Klient / plátce:", hasOwnPayer(valuation) ? valuation.platce.FormatText() : QString())
        + block("Příloha:", email.attach1) + wideLine + "Ocenění ze systému MerixCORE\r\n\r\n";
}

// ---- the transfer

enum Failure { NoConnection = -1, NoFolder = -2, NoAttachment = -3, NoRequest = -4 };

static int upload(const EmailInfo &email, const QString &attachedFile, const QString &requestFile, SFtpClient &client)
{
    if (client.Connect(services().programServer) != SFtpClient::NoFailure)
        return NoConnection;
    const QString folder =
        QString("/EMAIL/%1_%2").arg(services().userNumberText()).arg(QDateTime::currentSecsSinceEpoch());
    if (!client.createFolder(folder))
        return NoFolder;
    if (client.UploadFile(attachedFile, folder + '/' + email.attach1) != 0)
        return NoAttachment;
    return client.UploadFile(requestFile, folder + "/Email.xml") == 0 ? 1 : NoRequest;
}

int UploadEmailRequest(const EmailInfo &email, const QString &attachedFile, const QString &workFolder, Progress2 &job,
                       QString *error)
{
    const QString requestFile = workFolder + "/Email.xml";
    if (!writeFileSafely(requestFile, ownFileBytes(recordType<EmailInfo>(), &email, nullptr), error))
        return NoRequest;
    SFtpClient client(followTransfer(job));
    const int result = upload(email, attachedFile, requestFile, client);
    QFile::remove(requestFile);
    if (result != 1 && error)
        client.FormatErrorText(*error);
    return result;
}
