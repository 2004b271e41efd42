#include "toolkit/frame/commandids.h"
#include "views/wsdp/deedorderdialog.h"
#include "views/wsdp/overvieworderdialog.h"
#include "views/wsdp/priceorderdialog.h"
#include "views/wsdp/propertysearches.h"
#include "views/wsdp/wsdp_windows.h"

TEST_F(WsdpWindows, SearchesLeadToOneOrderOfEachSheet)
{
    logIn();
    open<WSDP_ParcelyDlg>(ID_WSDP_FIND_PARCELA, [this](auto &dialog) {
        enter(dialog, "Parcelní číslo", "418");
        EXPECT_THAT(office.fieldsOf("najdiParcelu"), IsEmpty());
        type(dialog, "KÚ", "781118");
        press(dialog, "Vyhledat");
        press(dialog, "Zařadit LV do objednávky");
        EXPECT_THAT(
            rows(dialog, "Nalezené nemovitosti"),
            ElementsAre(AllOf(Says("418|"), Says("|zastavěná plocha a nádvoří|Větrný Jeníkov, č.p. 212|v obj"))));
    });
    open<WSDP_StavbyDlg>(ID_WSDP_FIND_STAVBA, [](auto &dialog) {
        type(dialog, "Část obce", "Větrný Jeníkov");
        enter(dialog, "Číslo", "212");
        EXPECT_THAT(rows(dialog, "Nalezené nemovitosti"),
                    ElementsAre(Says("|rodinný dům|418 k.ú. Větrný Jeníkov|v objednávce")));
        QTest::keyClick(control<Grid>(dialog, "Nalezené nemovitosti"), Qt::Key_Return);
    });
    open<WSDP_JednotkyDlg>(ID_WSDP_FIND_JEDNOTKA, [this](auto &dialog) {
        type(dialog, "Část obce", "414085");
        enter(dialog, "Číslo", "5566");
        EXPECT_THAT(rows(dialog, "Nalezené nemovitosti"), SizeIs(40));
        press(dialog, "Stav ke dni");
        type(dialog, "Stav ke dni", "1.3.2020");
        enter(dialog, "Jednotka", "5566/x");
        enter(dialog, "Jednotka", "5566/19");
        EXPECT_THAT(office.fieldsOf("najdiJednotku"), SizeIs(2));
        press(dialog, "Zařadit LV do objednávky");
        press(dialog, "Přejít k objednávce");
        inNext<WSDP_LVDlg>([this](auto &order) {
            EXPECT_THAT(rows(order, "Seznam k objednání"), ElementsAre(Says("parcela 418"), Says("jednotka 5566/19")));
            person.willAnswer({Yes});
            orderAndDownload(order);
        });
    });
    EXPECT_THAT(office.fieldsOf("generujLV"), testing::Each(Says("datumK=2020-03-01")));
    EXPECT_THAT(office.bill(), ElementsAre(first, second));
    EXPECT_THAT(savedFiles(), SizeIs(2));
}

TEST_F(WsdpWindows, AParcelOffersTheSheetOfItsBuildingRight)
{
    logIn();
    office.refuse("najdiParcelu",
                  WsdpServer::message(0, "INFORMACE",
                                      "<ParcelaList><Parcela><kmenoveCislo>9</kmenoveCislo><pravoStavby>"
                                      "<lvId>77</lvId></pravoStavby></Parcela></ParcelaList>"));
    open<WSDP_ParcelyDlg>(ID_WSDP_FIND_PARCELA, [](auto &dialog) {
        type(dialog, "KÚ", "781118");
        enter(dialog, "Parcelní číslo", "9");
        EXPECT_THAT(rows(dialog, "Nalezené nemovitosti"), ElementsAre(Says("bez LV"), Says("právo stavby")));
        QTest::keyClick(control<Grid>(dialog, "Nalezené nemovitosti"), Qt::Key_Down);
        press(dialog, "Zařadit LV do objednávky");
    });
    EXPECT_THAT(wsdpOrderLists().sheets.items, ElementsAre(testing::Field(&WSDP_LV_Item::lvId, 77)));
}

TEST_F(WsdpWindows, EnterOnlyAddsAndWhatIsRefusedComesBackWithItsMessage)
{
    logIn();
    open<WSDP_LVDlg>(ID_WSDP_LV, [this](auto &order) {
        type(order, "KÚ", "781118");
        for (const char *number : {"212", "212", "999", "5"})
            enter(order, "Číslo LV", number);
        person.willAnswer({Yes});
        press(order, "Odebrat ze seznamu");
        EXPECT_THAT(rows(order, "Seznam k objednání"), ElementsAre(Says("LV 212"), Says("LV 999")));
        EXPECT_THAT(office.fieldsOf("generujLVZjednodusene"), IsEmpty());

        press(order, "PDF (ke každému listu druhá, zvlášť placená sestava)");
        press(order, "Objednat");
        inNext<Reports>([this](Reports &reports) {
            EXPECT_THAT(rows(reports, "Seznam sestav"),
                        ElementsAre(Says("x|LV 212 k.ú. Větrný Jeníkov (PDF)|"), Says("|xml|zpracován|100 Kč|")));
            inNext<WSDP_LVDlg>([](auto &rest) {
                EXPECT_THAT(rows(rest, "Seznam k objednání"), ElementsAre(AllOf(Says("LV 999"), Says("Zpráva číslo"))));
            });
        });
    });
    EXPECT_THAT(office.bill(), IsEmpty());
}

TEST_F(WsdpWindows, ANumberCountsInAnotherTerritoryOnlyOnceItIsMeant)
{
    logIn();
    open<WSDP_LVDlg>(ID_WSDP_LV, [](auto &order) {
        type(order, "KÚ", "781118");
        enter(order, "Číslo LV", "212");
        type(order, "KÚ", "732630");
        press(order, "Zařadit do seznamu");
        EXPECT_THAT(rows(order, "Seznam k objednání"), SizeIs(1));
        EXPECT_EQ(control<QLineEdit>(order, "Číslo LV")->selectedText(), "212");
        press(order, "Zařadit do seznamu");
        EXPECT_THAT(rows(order, "Seznam k objednání"), SizeIs(2));
        type(order, "Číslo LV", "5");
        type(order, "KÚ", "781118");
        press(order, "Zařadit do seznamu");
        EXPECT_THAT(rows(order, "Seznam k objednání"), SizeIs(3)) << "typed since the last one was added";
    });
}

TEST_F(WsdpWindows, OnlyTheVisibleWayFindsAPerson)
{
    using Overviews = WSDP_PrehledDlg;
    logIn();
    open<Overviews>(ID_WSDP_PV, [this](auto &order) {
        enter(order, "IČO", "123456");
        press(order, "rodného čísla");
        enter(order, "Rodné číslo", "665230/1234");
        EXPECT_THAT(rows(order, "Nalezeno"), ElementsAre(Says("Vymyšlená 14"), Says("SJM")));
        press(order, "Zařadit do seznamu");
        person.willAnswer({Yes});
        orderAndDownload(order);
    });
    EXPECT_THAT(office.fieldsOf("najdiOS"), ElementsAre("ico=123456", "rc=6652301234"));
    EXPECT_THAT(savedFiles(), ElementsAre("PV/PV_850600707_5000000001.xml"));
}

TEST_F(WsdpWindows, APeriodOfPricesJoinsThePreparedMonthsYearByYear)
{
    using Prices = WSDP_CenyDlg;
    logIn();
    g_WsdpPreparedPrices = {{550094, 732630, 2020, 1, 2}};
    open<Prices>(ID_WDSP_CENY, [this](auto &order) {
        type(order, "KÚ", "732630");
        choose(order, "Od měsíce", "11");
        choose(order, "Od roku", "2019");
        choose(order, "Do měsíce", "4");
        choose(order, "Do roku", "2020");
        press(order, "Zařadit do seznamu");
        person.willAnswer({Yes});
        orderAndDownload(order);
    });
    EXPECT_THAT(office.fieldsOf("generujCenoveUdajeDleKu"),
                ElementsAre(Says("rok=2020 mesicOd=1 mesicDo=2"), Says("rok=2019 mesicOd=11 mesicDo=12"),
                            Says("rok=2020 mesicOd=3 mesicDo=4")));
    EXPECT_THAT(office.bill(), ElementsAre(first, second, third));
    EXPECT_THAT(person.heard.last(), Says("Zpracovat stažené CÚ"));
}

TEST_F(WsdpWindows, DeedsAreFoundByTheirProceeding)
{
    using Deeds = WSDP_ListinyDlg;
    logIn();
    open<Deeds>(ID_WDSP_LIST, [this](auto &order) {
        enter(order, "Řízení", "V-1234/2020");
        EXPECT_THAT(office.fieldsOf("najdiListinuVeSbirceListin"), IsEmpty());
        enter(order, "Řízení", "v-1234/2020-101");
        press(order, "Zařadit do seznamu");
        QTest::keyClick(control<Grid>(order, "Nalezeno"), Qt::Key_A, Qt::ControlModifier);
        press(order, "Zařadit do seznamu");
        person.willAnswer({Yes});
        orderAndDownload(order);
    });
    EXPECT_THAT(savedFiles(), ElementsAre("LISTINY/12341_V-1234_2020-101.pdf", "LISTINY/12342_V-1234_2020-101.pdf"));
}
