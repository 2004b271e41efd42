#include "foundation/files.h"
#include "support/test_files.h"
#include "wsdp/purposes.h"
#include "wsdp/search.h"
#include "wsdp_test.h"

#include <QDir>

class Login : public WsdpTest {
protected:
    static QByteArray content(const QString &name) { return bytesOf(ownFile(name)); }
    static void restart() { g_WsdpLogin = {}; }
    static QStringList purposes(quint32 stored)
    {
        QStringList texts;
        for (const WsdpPurpose &ucel : wsdpPurposes(stored))
            texts += QString::number(ucel.kod) + ' ' + ucel.nazev;
        return texts;
    }

    const WsdpAccount account{"Účet & spol.", "kancelar", WsdpAccount::TrialPaying};
};

TEST_F(Login, AnAccountIsStoredOnlyWhenAcceptedAndOpensOnlyWithItsPin)
{
    EXPECT_FALSE(g_WsdpLogin.logInAndStore(2, account, "", ""));
    EXPECT_FALSE(g_WsdpLogin.logInAndStore(2, account, "špatné", ""));
    EXPECT_THAT(office.calls(), SizeIs(1));
    EXPECT_THAT(fileNames(folders().own, "*"), IsEmpty());

    ASSERT_TRUE(g_WsdpLogin.logInAndStore(0, account, WsdpServer::password, ""));
    ASSERT_TRUE(g_WsdpLogin.logInAndStore(2, account, WsdpServer::password, "PIN-4711"));
    EXPECT_TRUE(office.calls().back().trial);
    EXPECT_FALSE(content("WSDP_3.xml").contains("heslo") || content("WSDP_3.xml").contains("PIN-4711"));
    for (const char *name : {"WSDP_3.xml", "WSDP.key"})
        EXPECT_EQ(QFile::permissions(ownFile(name)) & (QFile::ReadGroup | QFile::ReadOther), 0) << name;

    restart();
    const std::size_t calls = office.calls().size();
    EXPECT_EQ(LoadWsdpAccounts(), 2);
    EXPECT_EQ(g_WsdpLogin.slotText(2), "3:  Účet & spol.");
    EXPECT_FALSE(g_WsdpLogin.isLoggedIn());
    EXPECT_FALSE(g_WsdpLogin.logIn(2, "PIN-4712"));
    EXPECT_EQ(person.heard.last(), "Nesprávný PIN.");
    EXPECT_EQ(office.calls().size(), calls);

    EXPECT_TRUE(g_WsdpLogin.logIn(2, "PIN-4711"));
    LoadWsdpAccounts();
    EXPECT_EQ(g_WsdpLogin.account().kind, WsdpAccount::TrialPaying);
    EXPECT_THAT(findParcels({house.KU_Kod, 418}), SizeIs(1));

    person.willAnswer({No, Yes});
    g_WsdpLogin.deleteAccount(2);
    EXPECT_TRUE(g_WsdpLogin.isLoggedIn());
    g_WsdpLogin.deleteAccount(2);
    EXPECT_FALSE(g_WsdpLogin.isLoggedIn() || FileExists(ownFile("WSDP_3.xml")));
    EXPECT_EQ(LoadWsdpAccounts(), 0);
}

TEST_F(Login, AChangedFileIsReportedOnceAndNeitherUsedNorLost)
{
    ASSERT_TRUE(g_WsdpLogin.logInAndStore(0, account, WsdpServer::password, ""));
    const QByteArray good = content("WSDP_1.xml");
    const std::pair<QByteArray, QByteArray> changes[] = {
        {"<Kind>11", "<Kind>1"}, {"kancelar", "kolega"},         {"spol.", "syn"},
        {"<PIN>0", "<PIN>1"},    {"<Password>", "<Password>00"}, {"</WSDP>", ""},
    };
    const auto writeElsewhere = [](const QByteArray &bytes) {
        QFile file(ownFile("WSDP_1.xml"));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size());
    };
    for (const auto &[from, to] : changes) {
        writeElsewhere(QByteArray(good).replace(from, to));
        restart();
        person.heard.clear();
        LoadWsdpAccounts();
        LoadWsdpAccounts();
        EXPECT_THAT(person.heard, ElementsAre(Says("WSDP_1.xml"))) << from.constData();
        EXPECT_FALSE(g_WsdpLogin.hasStoredAccount() || g_WsdpLogin.logIn(0, ""));
    }

    writeElsewhere(good);
    QFile::remove(ownFile("WSDP.key"));
    EXPECT_EQ(WsdpAccountFile::load(0).state, WsdpAccountFile::Damaged);
    EXPECT_TRUE(g_WsdpLogin.logInAndStore(0, account, WsdpServer::password, ""));
    EXPECT_EQ(content(fileNames(folders().own, "WSDP_1.xml.*").value(0)), good);
}

TEST_F(Login, EndsWhenTheOfficeNoLongerTakesThePassword)
{
    for (const auto &reply : {WsdpServer::message(205), WsdpServer::fault("wsse:FailedAuthentication")}) {
        logIn();
        office.refuse("najdiParcelu", reply);
        findParcels({house.KU_Kod, 418});
        EXPECT_FALSE(g_WsdpLogin.isLoggedIn());
        const std::size_t calls = office.calls().size();
        findParcels({house.KU_Kod, 418});
        EXPECT_EQ(office.calls().size(), calls);
    }
}

TEST_F(Login, ANoticeIsToldOnceALogin)
{
    for (int login = 1; login <= 2; ++login) {
        for (const char *operation : {"stavWS", "seznamUcelu", "najdiOS"})
            office.refuse(operation, WsdpServer::message(9002));
        logIn();
        findPersons({.ico = 1});
        EXPECT_THAT(person.heard.filter("9002"), SizeIs(login));
    }
}

TEST_F(Login, PurposesAreKeptForTheTimesWithoutOne)
{
    EXPECT_THAT(purposes(0), ElementsAre("0 "));
    logIn();
    office.meddle("seznamUcelu", WsdpServer::lose);
    logIn();
    restart();
    EXPECT_THAT(purposes(12), ElementsAre("0 ", "3 Vymyšlené řízení", "12 Zkouška"));
    EXPECT_EQ(purposes(40).last(), "40 účel č. 40");
}
