#include "foundation/files.h"
#include "wsdp/orderrecord.h"
#include "wsdp_test.h"

#include <QDir>

class Ordering : public WsdpTest {
protected:
    void SetUp() override { logIn(); }
    static std::vector<WSDP_LV_Item> &sheets() { return wsdpOrderLists().sheets.items; }
    QStringList sheetOrders() const { return office.fieldsOf(bySheetNumber); }

    const QString bySheetNumber = "generujLVZjednodusene";
    const WsdpDate terms{true, {1, 3, 2020}, 12, "12 C 34/2020"};
};

TEST_F(Ordering, SendsWhatTheOfficeExpectsAndNotTooFast)
{
    g_WsdpPause = std::chrono::milliseconds(150);
    WsdpOrderLists &lists = wsdpOrderLists();
    lists.sheets.items = {farm, {.lvId = houseId}};
    lists.overviews.add({850600707, "Pohádková Rozálie"});
    lists.prices.add({.KU_Kod = 732630, .rok = 2020, .mesicOd = 9});
    lists.deeds.add({12341, {"V", 1234, 2020, 101}});
    const auto begin = office.calls().size();
    EXPECT_EQ(orderSheets(terms, true).accepted, 4);
    for (const auto order : {orderOverviews, orderPrices, orderDeeds})
        EXPECT_EQ(order(terms).accepted, 1);

    QStringList sent;
    const auto calls = office.calls();
    for (auto index = begin; index < calls.size(); ++index) {
        sent += calls[index].operation + ' ' + calls[index].fields;
        EXPECT_TRUE(index == begin || calls[index].time - calls[index - 1].time >= g_WsdpPause);
    }
    EXPECT_THAT(
        sent,
        ElementsAre(
            "generujLVZjednodusene katastrUzemiKod=612952 lvCislo=48 datumK=2020-03-01T00:00:00 format=xml verze=1.0",
            "generujLVZjednodusene katastrUzemiKod=612952 lvCislo=48 datumK=2020-03-01T00:00:00 format=pdf",
            "generujLV lvId=300100707 datumK=2020-03-01T00:00:00 format=xml verze=1.0",
            "generujLV lvId=300100707 datumK=2020-03-01T00:00:00 format=pdf",
            "generujPrehledVlastnictviSNemovitostmi osId=850600707 datumK=2020-03-01T00:00:00 format=xml verze=1.0",
            "generujCenoveUdajeDleKu katastrUzemiKod=732630 rok=2020 mesicOd=9 mesicDo=12",
            "generujVystupZeSbirkyListin listinaId=12341"));
    EXPECT_THAT(sheets(), IsEmpty());
    EXPECT_THAT(WsdpOrderRecord::loadAll({}), SizeIs(7));
    EXPECT_THAT(office.bill(), IsEmpty());
    EXPECT_THAT(person.heard, IsEmpty());
}

TEST_F(Ordering, ListsStayWithTheirAccountAndAFreeOneNamesItsCase)
{
    logIn(WsdpAccount::TrialPaying);
    sheets() = {farm};
    wsdpOrderLists().deeds.add({12341});
    EXPECT_EQ(orderDeeds({}).accepted, 0);
    logIn();
    EXPECT_EQ(orderSheets(terms, false).accepted, 0);

    logIn(WsdpAccount::Free);
    sheets() = {house};
    EXPECT_EQ(orderSheets({.ucelKod = 12}, false).accepted, 0);
    EXPECT_EQ(orderSheets({false, {1, 3, 2020}, 12, "12 C 34"}, false).accepted, 1);
    EXPECT_THAT(sheetOrders(),
                ElementsAre("katastrUzemiKod=781118 lvCislo=212 format=xml verze=1.0 cisloJednaci=12 C 34 ucelKod=12"));
    EXPECT_THAT(person.heard, ElementsAre(Says("na zkoušku"), Says("číslo jednací")));

    logIn(WsdpAccount::TrialPaying);
    EXPECT_THAT(sheets(), SizeIs(1));
}

TEST_F(Ordering, WhatFailsStaysAndSomeFailuresStopTheRest)
{
    const struct {
        HttpServer::Reply reply;
        bool stops, uncertain;
    } cases[] = {
        {WsdpServer::message(304), false, false},
        {WsdpServer::message(520), false, false},
        {WsdpServer::message(210), true, false},
        {WsdpServer::message(0, "INFORMACE"), true, true},
        {WsdpServer::fault("S:Server"), true, true},
        {{.lost = true}, true, true},
        {WsdpServer::fault("wsse:FailedAuthentication"), true, false},
    };
    auto &list = sheets();
    for (const auto &c : cases) {
        SCOPED_TRACE(c.reply.body.toStdString());
        QDir(folders().kn).removeRecursively();
        list = {house, farm};
        office.refuse(bySheetNumber, c.reply);
        const WsdpOrdered result = orderSheets({}, false);
        EXPECT_EQ(result.accepted, c.stops ? 0 : 1);
        EXPECT_EQ(result.uncertain, c.uncertain);
        ASSERT_THAT(list, SizeIs(c.stops ? 2 : 1));
        EXPECT_EQ(list[0].state.uncertain, c.uncertain);
        EXPECT_THAT(list[0].state.message, Not(""));
        EXPECT_THAT(person.heard.takeLast(), Says(list[0].state.message));
    }
}

TEST_F(Ordering, WhatMayExistAlreadyIsSentAgainOnlyAfterAYes)
{
    sheets() = {house, farm};
    stopDuring(bySheetNumber);
    EXPECT_TRUE(orderSheets({}, false).showsReports());
    EXPECT_THAT(sheetOrders(), SizeIs(1));

    EXPECT_EQ(orderSheets({}, false).accepted, 1);
    EXPECT_THAT(person.heard.last(), Says("LV 212 k.ú. Větrný Jeníkov - možná již objednáno"));
    sheets().push_back(farm);
    EXPECT_EQ(orderSheets({}, false).accepted, 0);
    EXPECT_EQ(sheets().at(1).state.message, "již objednáno (sestava 5000000002)");
    EXPECT_THAT(sheetOrders(), SizeIs(2));

    person.willAnswer({Yes});
    EXPECT_EQ(orderSheets({}, false).accepted, 2);

    // Another day is another extract, and other months are other prices.
    person.heard.clear();
    sheets() = {farm};
    EXPECT_EQ(orderSheets(terms, false).accepted, 1);
    for (const auto &[from, to, accepted] : {std::tuple(1u, 6u, 1), {7, 9, 1}, {9, 12, 0}}) {
        EXPECT_THAT(person.heard, IsEmpty());
        wsdpOrderLists().prices.add({0, 732630, 2020, from, to});
        EXPECT_EQ(orderPrices({}).accepted, accepted);
    }
}

TEST_F(Ordering, ASheetThatLacksOnlyItsPdfIsNotOrderedAgain)
{
    sheets() = {house};
    office.refuse(bySheetNumber, WsdpServer::message(477), 1);
    EXPECT_EQ(orderSheets({}, true).accepted, 1);
    EXPECT_EQ(orderSheets({}, true).accepted, 1);
    EXPECT_THAT(sheetOrders(), ElementsAre(Says("xml"), Says("pdf"), Says("pdf")));
    EXPECT_EQ(WsdpOrderRecord::load({}, first)->partner, second);
    EXPECT_EQ(WsdpOrderRecord::load({}, second)->partner, first);
}

TEST_F(Ordering, NothingIsSentThatCouldNotBeRememberedOrHad)
{
    const QDate today = QDate::currentDate();
    auto &prices = wsdpOrderLists().prices.items;
    prices = {{0, 732630, 2013}, {0, 732630, 2020, 5, 4}, {0, 732630, quint32(today.year() + 1), 1, 1}};
    const auto calls = office.calls().size();
    orderPrices({});
    EXPECT_THAT(prices[0].state.message, Says("2014"));

    QDir(folders().kn).removeRecursively();
    writeFileSafely(folders().kn, "no folder");
    sheets() = {house};
    orderSheets({}, false);
    EXPECT_THAT(person.heard.last(), Says("nelze zapisovat"));
    EXPECT_EQ(office.calls().size(), calls);
}

TEST_F(Ordering, AnOrderThatCanNotBeRecordedIsTheLastOne)
{
    sheets() = {house, farm};
    office.meddle(bySheetNumber, [](HttpServer::Reply &) {
        QDir(folders().kn).removeRecursively();
        writeFileSafely(folders().kn, "no folder");
    });
    EXPECT_EQ(orderSheets({}, false).accepted, 1);
    EXPECT_THAT(sheetOrders(), SizeIs(1));
    EXPECT_THAT(sheets(), SizeIs(1));
    EXPECT_THAT(person.heard, SizeIs(1));
}

TEST_F(Ordering, PreparedPricesWaitForALoginAndAddNoMonthTwice)
{
    wsdpOrderLists().prices.add({0, 732630, 2020, 4, 5});
    g_WsdpPreparedPrices = {{0, 732630, 2020, 1, 8}, {0, 732630, 2021, 7, 7}};
    g_WsdpLogin.logOut();
    takePreparedPrices();
    logIn();
    takePreparedPrices();
    QStringList months;
    for (const WSDP_CENY_LIST_Item &item : wsdpOrderLists().prices.items)
        months += item.subject().FormatText().section(' ', 2, 2);
    EXPECT_THAT(months, ElementsAre("4-5/2020", "1-3/2020", "6-8/2020", "7-7/2021"));
    EXPECT_THAT(g_WsdpPreparedPrices, IsEmpty());

    // Those that lie in the KN folder only lack their processing.
    CreateFolderPath(folders().kn + "/CENY");
    writeFileSafely(folders().kn + "/CENY/CENY-[732630]_2022-03-05_[Prachatice].zip", "zip");
    wsdpOrderLists().prices = {};
    g_WsdpPreparedPrices = {{0, 732630, 2022, 1, 12}};
    EXPECT_TRUE(takePreparedPrices());
    ASSERT_THAT(wsdpOrderLists().prices.items, SizeIs(2));
    EXPECT_EQ(wsdpOrderLists().prices.items[0].mesicDo, 2);
    EXPECT_EQ(wsdpOrderLists().prices.items[1].mesicOd, 6);
}

TEST_F(Ordering, OnlyRecordsOfTwoDaysArePurged)
{
    const QString folder = WsdpStorage{true}.folder(WsdpKind::Other);
    CreateFolderPath(folder);
    for (const auto &[name, hours] : {std::pair("1", 47), {"2", 49}, {"sestava-3.pdf", 500}}) {
        QFile file(folder + '/' + name);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.setFileTime(QDateTime::currentDateTime().addSecs(-3600 * hours), QFile::FileModificationTime);
    }
    purgeWsdpOrderRecords();
    EXPECT_THAT(fileNames(folder, "*"), ElementsAre("1", "sestava-3.pdf"));
}
