// The head of a valuation as its form shows and changes it.
#include "foundation/net/services.h"
#include "foundation/notices.h"
#include "support/http_server.h"
#include "valuation_fixture.h"
#include "views/valuation/controls.h"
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

    PosudekHead &head = g_Posudek.head;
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
    EXPECT_FALSE(g_Posudek.zastavy.changed);

    type(view, 1058, "Rodinný dům");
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
    choose(view, 2289, "Znalecký posudek");
    EXPECT_EQ(head.Odhad_Zp, 0u);
    EXPECT_EQ(user.heard.size(), 1);
    EXPECT_EQ(control<QComboBox>(view, 2289)->currentText(), "Ocenění");
    EXPECT_TRUE(isShown(view, 1204));
    EXPECT_FALSE(isShown(view, 1654)) << "no bank has ordered it";
    control<QAbstractButton>(view, 1204)->click();
    EXPECT_TRUE(isShown(view, 1654));
    EXPECT_FALSE(isShown(view, 1385)) << "no bank is chosen";
    EXPECT_TRUE(isShown(view, 1347));
    control<QAbstractButton>(view, 2422)->click();
    EXPECT_FALSE(isShown(view, 1240));
    EXPECT_TRUE(isShown(view, 2422));

    g_ZPCfg.enable = true;
    choose(view, 2289, "Znalecký posudek");
    EXPECT_EQ(head.Odhad_Zp, 1u);
    for (int id : {1204, 1654, 2422, 1240})
        EXPECT_FALSE(isShown(view, id)) << id;
    EXPECT_TRUE(isShown(view, 1079));
    choose(view, 2289, "Ocenění");
    EXPECT_FALSE(isShown(view, 1079));
    EXPECT_TRUE(isShown(view, 1654));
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
    EXPECT_FALSE(isShown(view, 1615));
    choose(view, 1612, "jiný");
    EXPECT_TRUE(isShown(view, 1615));
    choose(view, 1612, "insolvenční");
    EXPECT_EQ(head.Ucel, "insolvenční řízení");
    EXPECT_EQ(g_Posudek.zastavy.print_mode, 4u);
    EXPECT_EQ(g_Posudek.zastavy.nezajistene, 1u);
    EXPECT_TRUE(g_Posudek.zastavy.changed);
}

TEST_F(Head, ANewValuationDateReachesTheCardsFirst)
{
    std::vector<Notice> heard;
    QObject receiver;
    for (const Notice notice : {Notice::ValuesChanged, Notice::CardsChanged, Notice::CardDateChanged})
        notices::receive(notice, &receiver, [&heard, notice](const NoticeData &) { heard.push_back(notice); });
    View_PosudekHead view;
    EXPECT_THAT(heard, IsEmpty());
    type(view, 1195, "20.11.2026");
    ASSERT_GE(heard.size(), 3u);
    heard.resize(3);
    EXPECT_THAT(heard, ElementsAre(Notice::CardDateChanged, Notice::CardsChanged, Notice::ValuesChanged));
    EXPECT_EQ(head.ke_dni, (DateDMY{20, 11, 2026}));
}

TEST_F(Head, ABankThatOrdersBecomesTheClient)
{
    const HttpServer server([](const QByteArray &, const QByteArray &path, const QByteArray &) {
        return path.endsWith("/00001350") ? HttpServer::Reply{200, R"({"ico":"00001350","obchodniJmeno":"Banka"})"}
                                          : HttpServer::Reply{404};
    });
    services().companyRegister = server.url("");
    View_PosudekHead view;
    control<QAbstractButton>(view, 1204)->click();
    head.objednatel.telefon = "603 123 456";

    inNextMenu("Jiná");
    control(view, 1654)->click();
    EXPECT_FALSE(control<QLineEdit>(view, 1205)->isReadOnly());
    EXPECT_EQ(head.objednatel.ICO, 0u);

    inNextMenu("Československá");
    control(view, 1654)->click();
    EXPECT_TRUE(control<QLineEdit>(view, 1205)->isReadOnly());
    EXPECT_EQ(head.banka, "Československá obchodní banka, a. s.");
    EXPECT_EQ(head.objednatel.spolecnost, "Banka");
    EXPECT_EQ(head.objednatel.telefon, "603 123 456") << "the register knows none";
    EXPECT_EQ(control<QLineEdit>(view, 1226)->text(), "Banka");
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
    type(view, 1241, "CZ1");
    type(view, 1232, "lom");
    inNextMenu("Lom Brno");
    control(view, 1063)->click();
    EXPECT_EQ(head.platce.ICO, 7u);
    EXPECT_EQ(head.platce.DIC, "") << "all of the register's fields are replaced";
    EXPECT_EQ(head.objednatel.ICO, 0u);
}

TEST_F(Head, WritesToAddressesWithOddCharacters)
{
    Desktop desktop;
    View_PosudekHead view;
    control<QAbstractButton>(view, 1346)->click();
    EXPECT_EQ(desktop.opened, "");
    type(view, 1986, "jan?bcc=x@example.cz");
    control<QAbstractButton>(view, 1346)->click();
    EXPECT_EQ(desktop.opened, "mailto:jan%3Fbcc=x@example.cz");
}

#include "test_headview.moc"
