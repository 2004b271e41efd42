#include "foundation/job.h"
#include "server/emailrequest.h"
#include "support/sftp_server.h"
#include "support/test_files.h"
#include "valuation/head.h"
#include "valuation/useridentity.h"

#include <QRegularExpression>

#include <gmock/gmock.h>

using testing::AllOf;
using testing::AnyOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class EmailRequest : public testing::Test {
protected:
    EmailRequest()
    {
        services().userNumber = 42;
        services().noReplyMail = "server@example.cz";
        g_UserIdentity.jmeno = "Jan";
        g_UserIdentity.prijmeni = "Novák";
        g_UserIdentity.nazevObce = "Brno";
        g_UserIdentity.cisloDomovni = 7;
        g_UserIdentity.email = "jan@example.cz";
        valuation.rok = 2026;
        valuation.nazev = "Dům";
    }
    ~EmailRequest() override
    {
        services() = {};
        g_UserIdentity = {};
    }

    PosudekHead valuation;
};

class EmailUpload : public EmailRequest {
protected:
    EmailUpload()
    {
        services().programServer = server.settings;
        QDir(server.root.path()).mkdir("EMAIL");
    }

    int upload(const QString &attachedFile, const QString &workFolder)
    {
        ComposeEmailText(email, valuation, "klient@example.cz", ExtractFileName(attachedFile));
        Progress2 job;
        error.clear();
        return UploadEmailRequest(email, attachedFile, workFolder, job, &error);
    }
    // By their paths below the server's root, with the time in the request's name replaced.
    QStringList filesThere() const
    {
        QStringList files;
        WalkFolder(server.root.path(), Walk::FilesDeep, "*.*", [&](const QString &name, const QString &folder) {
            files += QString(folder).replace(QRegularExpression("_\\d{10}$"), "_TIME") + '/' + name;
        });
        return files;
    }

    SftpServer server;
    QTemporaryDir work;
    EmailInfo email{.send_mode = EmailInfo::ToSupport, .info = "Žluťoučký <kůň> & spol.\r\nvrací 0"};
    QString error;
};

} // namespace

TEST(EmailAddress, OnlyThoseThatTheServerTakes)
{
    const std::pair<const char *, bool> cases[] = {
        {"a@b.c", true},
        {"jan.novak-st@posta.example.cz", true},
        {"žofie2@example.cz", true},
        {"a@b.c.", true},
        {"a@b_1!.cz", true},
        {"", false},
        {"jan", false},
        {"jan@example", false},
        {"jan@.cz", false},
        {"jan@example..cz", false},
        {"jan..novak@example.cz", false},
        {"jan.-novak@example.cz", false},
        {"jan-@example.cz", false},
        {"1jan@example.cz", true},
        {".jan@example.cz", false},
        {"jan_novak@example.cz", true},
        {"jan+x@example.cz", true},
        {"_jan@example.cz", false},
        {"jan+@example.cz", false},
        {"jan@novak@example.cz", false},
        {"jan@příklad.cz", false},
        {"jan@example.cz, petr@example.cz", false},
        {"Jan <jan@example.cz>", false},
        {"jan@example.cz\n", false},
    };
    for (const auto &[address, isTaken] : cases)
        EXPECT_EQ(isEmailAddress(address), isTaken) << address;
}

TEST_F(EmailRequest, TellsAllThatTheHeadHolds)
{
    valuation.cislo1 = 12;
    valuation.Nazev_dlouhy = "Rodinný dům se zahradou";
    valuation.objednatel.spolecnost = "Stavby s.r.o.";
    valuation.platce.prijmeni = "Malá";
    valuation.banka_pro = true;
    valuation.banka = "Fio banka";
    valuation.banka_ID = "B-77";
    valuation.banka_poradce = "Eva Nová";
    valuation.banka_poradce_telefon = "777 123 456";
    EmailInfo email{.info = "Prosím o kontrolu."};
    ComposeEmailText(email, valuation, "klient@example.cz", "Posudek.pdf");

    EXPECT_EQ(email.jmeno, "Jan Novák");
    EXPECT_EQ(email.email_subject, "Ocenění MerixCORE:  12/2026  Dům");
    const QString wide(61, '-'), line(36, '-');
    const QStringList expected = {
        "Odpovídejte na adresu odhadce: jan@example.cz ",
        "Emailová adresa odesílatele <server@example.cz> nepřijímá žádnou poštu.",
        "(Odesílání jménem serveru je nutné z důvodu kontroly SPF záznamů a zabraňuje odmítnutí pošty příjemcem)",
        wide,
        "",
        "Informace od odhadce:",
        line,
        "Prosím o kontrolu.",
        line,
        "",
        "Ocenění MerixCORE:  12/2026  Dům",
        "",
        "Rodinný dům se zahradou",
        "",
        "Autor ocenění (odhadce):",
        line,
        "Licence 00042",
        "Jan Novák",
        "č.p. 7",
        "Brno",
        "",
        "Objednatel ocenění:",
        line,
        "Stavby s.r.o.",
        "",
        "Objednávka (identifikace):",
        line,
        "PRO BANKU:  Fio banka",
        "Identifikace banky:    B-77",
        "Eva Nová    777 123 456",
        "",
        "Klient / plátce:",
        line,
        "Malá",
        "",
        "Příloha:",
        line,
        "Posudek.pdf",
        "",
        wide,
        "Ocenění ze systému MerixCORE",
        "",
        "",
    };
    EXPECT_EQ(email.email_body, expected.join("\r\n"));
}

TEST_F(EmailRequest, NamesNobodyWhomTheReportLeavesOut)
{
    valuation.banka_pro = true;
    valuation.banka = "Fio banka";
    valuation.platce.prijmeni = "Malá";
    const auto body = [this] {
        EmailInfo email;
        ComposeEmailText(email, valuation, "klient@example.cz");
        return email.email_body->toStdString();
    };
    valuation.shodny_platce = true;
    EXPECT_THAT(body(), AllOf(HasSubstr("PRO BANKU:  Fio banka"), Not(HasSubstr("Malá"))));
    valuation.shodny_platce = false;
    valuation.Odhad_Zp = 1;
    EXPECT_THAT(body(), Not(AnyOf(HasSubstr("BANKU"), HasSubstr("Malá"))));
}

TEST_F(EmailRequest, OfAColleaguesReportTellsWhoWroteItAndWhereAnswersGo)
{
    ReportAuthor author = {.identity = {{{.jmeno = "Eva", .prijmeni = "Malá", .nazevObce = "Plzeň"}}},
                           .isAnother = true};
    EmailInfo email{.info = "Prosím o kontrolu."};
    ComposeEmailText(email, valuation, "klient@example.cz", {}, author);
    EXPECT_EQ(email.jmeno, "Jan Novák");
    const QString line = "\r\n" + QString(36, '-') + "\r\n";
    for (const QString &told : {"Odpovídejte na adresu toho, kdo ocenění posílá: jan@example.cz" + QString(),
                                "Informace od toho, kdo ocenění posílá:" + line + "Prosím",
                                "Ocenění posílá:" + line + "Licence 00042\r\nJan Novák\r\nč.p. 7\r\nBrno\r\n\r\n",
                                "Autor ocenění (odhadce):" + line + "Eva Malá\r\nPlzeň\r\n\r\n"})
        EXPECT_THAT(email.email_body->toStdString(), HasSubstr(told.toStdString()));
}

TEST_F(EmailRequest, LeavesOutWhatIsEmpty)
{
    EmailInfo email;
    ComposeEmailText(email, valuation, "klient@example.cz");
    EXPECT_TRUE(
        email.email_body->contains("\r\n\r\nOcenění MerixCORE:  2026  Dům\r\n\r\nAutor ocenění (odhadce):\r\n"));
    EXPECT_TRUE(email.email_body->contains("č.p. 7\r\nBrno\r\n\r\n" + QString(61, '-')));
}

TEST_F(EmailUpload, TheAttachmentHasOneNameEverywhere)
{
    const QString longStem = QString("NF_1710000000_2026-12-3_") + QString(60, 'a');
    const QString file = fileWith(work.filePath(longStem + ".zip"), "obsah");
    ASSERT_EQ(upload(file, work.path()), 1) << error.toStdString();

    const QString name = longStem.left(55) + ".zip";
    EXPECT_THAT(filesThere(), ElementsAre("EMAIL/00042_TIME/Email.xml", "EMAIL/00042_TIME/" + name));
    const QString folder = server.root.filePath("EMAIL/") + folderNames(server.root.filePath("EMAIL")).value(0) + '/';
    EXPECT_EQ(bytesOf(folder + name), "obsah");
    EmailInfo received;
    ASSERT_EQ(LoadFileAsRoot(received, folder + "Email.xml"), FileOk);
    EXPECT_EQ(received.attach1, name);
    EXPECT_TRUE(sameFields(received, email)); // line ends as well
    EXPECT_TRUE(bytesOf(folder + "Email.xml").contains("<attach2"));
    EXPECT_FALSE(FileExists(work.filePath("Email.xml")));
}

TEST_F(EmailUpload, AFailureLeavesNoCompleteRequest)
{
    const QString file = fileWith(work.filePath("Posudek.pdf"), "obsah");
    EXPECT_EQ(upload(work.filePath("chybí.pdf"), work.path()), -3);
    EXPECT_THAT(error.toStdString(), HasSubstr("chybí.pdf"));
    EXPECT_EQ(folderNames(server.root.filePath("EMAIL")).size(), 1);
    EXPECT_EQ(upload(file, work.filePath("není")), -4);
    EXPECT_FALSE(error.isEmpty());

    ASSERT_TRUE(QDir(server.root.filePath("EMAIL")).removeRecursively());
    EXPECT_EQ(upload(file, work.path()), -2);
    services().programServer.SFTP_FINGERPRINT = "SHA256:jiný";
    EXPECT_EQ(upload(file, work.path()), -1);
    EXPECT_THAT(error.toStdString(), HasSubstr("Nesouhlasí otisk"));
    EXPECT_THAT(filesThere(), IsEmpty());
    EXPECT_THAT(fileNames(work.path(), "*"), ElementsAre("Posudek.pdf"));
}
