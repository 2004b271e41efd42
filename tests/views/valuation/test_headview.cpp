// The head of a valuation as its form shows and changes it.
#include "foundation/net/services.h"
#include "foundation/notices.h"
#include "support/controls.h"
#include "support/http_server.h"
#include "support/valuation_fixture.h"
#include "valuation/banks.h"
#include "valuation/experts.h"
#include "valuation/head.h"
#include "valuation/pledgesettings.h"
#include "views/valuation/headview.h"

#include <QDesktopServices>
#include <QLayout>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Head : public ValuationFixture {
protected:
    ~Head() override
    {
        services() = {};
        g_ZPCfg = {};
        g_BankyCfg = {};
    }

    PosudekHead &head = *g_Posudek.head;
};

// Hears which addresses the program opens with the desktop.
class Desktop : public QObject {
    Q_OBJECT
public:
    Desktop() { QDesktopServices::setUrlHandler("mailto", this, "open"); }
    ~Desktop() override { QDesktopServices::unsetUrlHandler("mailto"); }
    QByteArray opened;
public slots:
    void open(const QUrl &url) { opened = url.toEncoded(); }
};

} // namespace

TEST_F(Head, ShowingChangesNothingAndLeavingSaves)
{
    head.UcelKod = 10;
    View_PosudekHead view;
    view.OnActivateView(true);
    EXPECT_FALSE(head.changed);
    EXPECT_FALSE(g_Posudek.zastavy->changed);

    type(view, "Název", "Rodinný dům");
    EXPECT_TRUE(head.changed);
    view.OnActivateView(false);
    EXPECT_FALSE(head.changed);
    g_Posudek.Close();
    ASSERT_TRUE(g_Posudek.Open(identity, "OCENENI"));
    EXPECT_EQ(head.Nazev_dlouhy, "Rodinný dům");
}

TEST_F(Head, ShowsWhatTheKindOfValuationNeeds)
{
    View_PosudekHead view;
    choose(view, "Druh", "Znalecký posudek");
    EXPECT_EQ(head.Odhad_Zp, 0u);
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_EQ(control<QComboBox>(view, "Druh")->currentText(), "Ocenění");
    EXPECT_TRUE(isShown(view, "Ocenění pro banku"));
    EXPECT_FALSE(isShown(view, "Vybrat banku")) << "no bank has ordered it";
    press(view, "Ocenění pro banku");
    EXPECT_TRUE(isShown(view, "Vybrat banku"));
    EXPECT_FALSE(isShown(view, "Informace banky")) << "no bank is chosen";
    EXPECT_TRUE(isShown(view, "Plátce: Napsat e-mail"));
    press(view, "Plátce je shodný s objednatelem");
    EXPECT_FALSE(isShown(view, "Plátce: IČO"));
    EXPECT_TRUE(isShown(view, "Plátce je shodný s objednatelem"));

    g_ZPCfg.enable = true;
    choose(view, "Druh", "Znalecký posudek");
    EXPECT_EQ(head.Odhad_Zp, 1u);
    for (const char *name : {"Ocenění pro banku", "Vybrat banku", "Plátce je shodný s objednatelem", "Plátce: IČO"})
        EXPECT_FALSE(isShown(view, name)) << name;
    EXPECT_TRUE(isShown(view, "Číslo jednací"));
    choose(view, "Druh", "Ocenění");
    EXPECT_FALSE(isShown(view, "Číslo jednací"));
    EXPECT_TRUE(isShown(view, "Vybrat banku"));
}

TEST_F(Head, KeepsItsControlsWithinTheirBoxesAtAnyWidth)
{
    head.banka_pro = true;
    View_PosudekHead view;
    view.show();
    auto boxes = view.findChildren<QFrame *>();
    boxes.removeIf([](const QFrame *box) { return box->property("look") != "box" || !box->isVisible(); });
    ASSERT_EQ(boxes.size(), 5);
    for (int width = 520; width < 1400; width += 20) {
        view.resize(width, 1600);
        for (int level = 0; level < 10; ++level) // each level of layouts tells the next by a posted event
            QApplication::sendPostedEvents();
        for (const QFrame *box : boxes)
            ASSERT_LE(box->childrenRect().right(), box->width() - box->layout()->contentsMargins().right()) << width;
    }
}

TEST_F(Head, APurposeBringsItsOwnSettings)
{
    View_PosudekHead view;
    EXPECT_FALSE(isShown(view, "Jiný účel"));
    choose(view, "Účel", "jiný");
    EXPECT_TRUE(isShown(view, "Jiný účel"));
    choose(view, "Účel", "insolvenční");
    EXPECT_EQ(head.Ucel, "insolvenční řízení");
    EXPECT_EQ(g_Posudek.zastavy->print_mode, 4u);
    EXPECT_EQ(g_Posudek.zastavy->nezajistene, 1u);
    EXPECT_TRUE(g_Posudek.zastavy->changed);
}

TEST_F(Head, ANewValuationDateReachesTheCardsFirst)
{
    std::vector<AnyNotice> heard;
    QObject receiver;
    for (const AnyNotice &notice :
         std::vector<AnyNotice>{Notice::ValuesChanged, Notice::CardsChanged, Notice::CardDateChanged})
        notices::receive({notice}, &receiver, [&heard, notice] { heard.push_back(notice); });
    head.hasDayOfExtract = true;
    View_PosudekHead view;
    EXPECT_THAT(heard, IsEmpty());
    type(view, "Zpracováno ke dni", "20.11.2026");
    ASSERT_GE(heard.size(), 3u);
    heard.erase(heard.begin() + 3, heard.end());
    EXPECT_THAT(heard, ElementsAre(Notice::CardDateChanged, Notice::CardsChanged, Notice::ValuesChanged));
    EXPECT_EQ(head.ke_dni, (DateDMY{20, 11, 2026}));
    EXPECT_FALSE(head.hasDayOfExtract) << "it is the appraiser's by now";
}

TEST_F(Head, WritingBeforeASheetIsRed)
{
    constexpr char warning[] = "Vypracováno před výpisem z katastru";
    load("house_with_garden.xml");
    View_PosudekHead view;
    EXPECT_FALSE(isShown(view, warning));
    type(view, "Vypracováno dne", "14.9.2026");
    EXPECT_TRUE(isShown(view, warning));
    type(view, "Vypracováno dne", "15.9.2026");
    EXPECT_FALSE(isShown(view, warning));
}

TEST_F(Head, ABankThatOrdersBecomesTheClient)
{
    const HttpServer server([](const QByteArray &, const QByteArray &path, const QByteArray &) {
        return path.endsWith("/00001350") ? HttpServer::Reply{200, R"({"ico":"00001350","obchodniJmeno":"Banka"})"}
                                          : HttpServer::Reply{404};
    });
    services().companyRegister = server.url("");
    View_PosudekHead view;
    press(view, "Ocenění pro banku");
    head.objednatel.telefon = "603 123 456";

    inNextMenu("Jiná");
    press(view, "Vybrat banku");
    EXPECT_FALSE(control<QLineEdit>(view, "Banka: Banka")->isReadOnly());
    EXPECT_EQ(head.objednatel.ICO, 0u);

    inNextMenu("Československá");
    press(view, "Vybrat banku");
    EXPECT_TRUE(control<QLineEdit>(view, "Banka: Banka")->isReadOnly());
    EXPECT_EQ(head.banka, "Československá obchodní banka, a. s.");
    EXPECT_EQ(head.objednatel.spolecnost, "Banka");
    EXPECT_EQ(head.objednatel.telefon, "603 123 456") << "the register knows none";
    EXPECT_EQ(control<QLineEdit>(view, "Objednatel: Společnost")->text(), "Banka");

    inNextMenu("MONETA");
    press(view, "Vybrat banku");
    EXPECT_EQ(head.objednatel.ICO, 25672720u);
    EXPECT_EQ(head.objednatel.telefon, "") << "of the former bank";
    inNextMenu("Jiná");
    press(view, "Vybrat banku");
    EXPECT_EQ(control<QLineEdit>(view, "Objednatel: IČO")->text(), "");

    head.objednatel.prijmeni = "Malá";
    inNextMenu("MONETA");
    press(view, "Vybrat banku");
    EXPECT_EQ(head.objednatel.prijmeni, "Malá") << "no bank";
}

TEST_F(Head, AnotherBankLeavesTheFormerOnesOrderOnlyIfTheUserSaysSo)
{
    View_PosudekHead view;
    press(view, "Ocenění pro banku");
    head.objednatel.prijmeni = "Malá";
    type(view, "Objednávka č.", "HU-7");
    type(view, "Poradce", "Jan Úrok");
    const auto choose = [&](const char *bank, user::Answer answer) {
        user.willAnswer({answer});
        inNextMenu(bank);
        press(view, "Vybrat banku");
    };
    inNextMenu("MONETA");
    press(view, "Vybrat banku");
    EXPECT_THAT(user.heard, IsEmpty()) << "there was no bank before";
    choose("Československá", user::Answer::No);
    EXPECT_EQ(head.banka_poradce, "Jan Úrok");
    choose("MONETA", user::Answer::Yes);
    EXPECT_EQ(head.banka_ID, "");
    EXPECT_EQ(head.banka_poradce, "");
}

TEST_F(Head, AClientIsChosenAmongThoseOfThatName)
{
    const HttpServer server([](const QByteArray &method, const QByteArray &path, const QByteArray &) {
        if (method == "POST")
            return HttpServer::Reply{200, R"({"pocetCelkem":40,"ekonomickeSubjekty":[
                {"ico":"00000005","obchodniJmeno":"Lom Lhota"},{"ico":"00000007","obchodniJmeno":"Lom Brno"}]})"};
        return HttpServer::Reply{200, R"({"ico":")" + path.right(8) + R"(","obchodniJmeno":"Lom Brno"})"};
    });
    services().companyRegister = server.url("");
    View_PosudekHead view;
    type(view, "Plátce: DIČ", "CZ1");
    type(view, "Plátce: Společnost", "lom");
    inNextMenu("Lom Brno");
    press(view, "Plátce: ARES");
    EXPECT_EQ(head.platce.ICO, 7u);
    EXPECT_EQ(head.platce.DIC, "") << "all of the register's fields are replaced";
    EXPECT_EQ(head.objednatel.ICO, 0u);
}

TEST_F(Head, WritesToAddressesWithOddCharacters)
{
    static constexpr char writeMail[] = "Objednatel: Napsat e-mail";
    Desktop desktop;
    View_PosudekHead view;
    press(view, writeMail);
    EXPECT_EQ(desktop.opened, "");
    type(view, "Objednatel: E-mail", "jan?bcc=x@example.cz");
    press(view, writeMail);
    EXPECT_EQ(desktop.opened, "mailto:jan%3Fbcc=x@example.cz");
}

#include "test_headview.moc"
