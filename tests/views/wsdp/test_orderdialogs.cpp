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
        enter(dialog, WSDP_ParcelyDlg::Number, "418");
        EXPECT_THAT(office.fieldsOf("najdiParcelu"), IsEmpty());
        type(dialog, territorySearch, "781118");
        press(dialog, Dlg::Find);
        press(dialog, Dlg::Add);
        EXPECT_THAT(
            rows(dialog, Dlg::Hits),
            ElementsAre(AllOf(Says("418|"), Says("|zastavěná plocha a nádvoří|Větrný Jeníkov, č.p. 212|v obj"))));
    });
    open<WSDP_StavbyDlg>(ID_WSDP_FIND_STAVBA, [](auto &dialog) {
        type(dialog, partSearch, "Větrný Jeníkov");
        enter(dialog, WSDP_StavbyDlg::HouseNumber, "212");
        EXPECT_THAT(rows(dialog, Dlg::Hits), ElementsAre(Says("|rodinný dům|418 k.ú. Větrný Jeníkov|v objednávce")));
        QTest::keyClick(control<Grid>(dialog, Dlg::Hits), Qt::Key_Return);
    });
    open<WSDP_JednotkyDlg>(ID_WSDP_FIND_JEDNOTKA, [this](auto &dialog) {
        type(dialog, partSearch, "414085");
        enter(dialog, WSDP_JednotkyDlg::HouseNumber, "5566");
        EXPECT_THAT(rows(dialog, Dlg::Hits), SizeIs(40));
        press(dialog, Dlg::AtDate);
        type(dialog, Dlg::Date, "1.3.2020");
        enter(dialog, WSDP_JednotkyDlg::UnitNumber, "5566/x");
        enter(dialog, WSDP_JednotkyDlg::UnitNumber, "5566/19");
        EXPECT_THAT(office.fieldsOf("najdiJednotku"), SizeIs(2));
        press(dialog, Dlg::Add);
        press(dialog, Dlg::Order);
        inNext<WSDP_LVDlg>([this](auto &order) {
            EXPECT_THAT(rows(order, Dlg::Items), ElementsAre(Says("parcela 418"), Says("jednotka 5566/19")));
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
        type(dialog, territorySearch, "781118");
        enter(dialog, WSDP_ParcelyDlg::Number, "9");
        EXPECT_THAT(rows(dialog, Dlg::Hits), ElementsAre(Says("bez LV"), Says("právo stavby")));
        QTest::keyClick(control<Grid>(dialog, Dlg::Hits), Qt::Key_Down);
        press(dialog, Dlg::Add);
    });
    EXPECT_THAT(wsdpOrderLists().sheets.items, ElementsAre(testing::Field(&WSDP_LV_Item::lvId, 77)));
}

TEST_F(WsdpWindows, EnterOnlyAddsAndWhatIsRefusedComesBackWithItsMessage)
{
    logIn();
    open<WSDP_LVDlg>(ID_WSDP_LV, [this](auto &order) {
        type(order, territorySearch, "781118");
        for (const char *number : {"212", "212", "999", "5"})
            enter(order, WSDP_LVDlg::Number, number);
        person.willAnswer({Yes});
        press(order, Dlg::Remove);
        EXPECT_THAT(rows(order, Dlg::Items), ElementsAre(Says("LV 212"), Says("LV 999")));
        EXPECT_THAT(office.fieldsOf("generujLVZjednodusene"), IsEmpty());

        press(order, WSDP_LVDlg::WithPdf);
        press(order, Dlg::Order);
        inNext<Reports>([this](Reports &reports) {
            EXPECT_THAT(rows(reports, Dlg::Items),
                        ElementsAre(Says("x|LV 212 k.ú. Větrný Jeníkov (PDF)|"), Says("|xml|zpracován|100 Kč|")));
            inNext<WSDP_LVDlg>([](auto &rest) {
                EXPECT_THAT(rows(rest, Dlg::Items), ElementsAre(AllOf(Says("LV 999"), Says("Zpráva číslo"))));
            });
        });
    });
    EXPECT_THAT(office.bill(), IsEmpty());
}

TEST_F(WsdpWindows, OnlyTheVisibleWayFindsAPerson)
{
    using Overviews = WSDP_PrehledDlg;
    logIn();
    open<Overviews>(ID_WSDP_PV, [this](auto &order) {
        enter(order, Overviews::Ico, "123456");
        press(order, Overviews::ByBirthNumber);
        enter(order, Overviews::BirthNumber, "665230/1234");
        EXPECT_THAT(rows(order, Dlg::Hits), ElementsAre(Says("Vymyšlená 14"), Says("SJM")));
        press(order, Dlg::Add);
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
        type(order, territorySearch, "732630");
        choose(order, Prices::FromMonth, "11");
        choose(order, Prices::FromYear, "2019");
        choose(order, Prices::ToMonth, "4");
        choose(order, Prices::ToYear, "2020");
        press(order, Dlg::Add);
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
        enter(order, Deeds::Proceeding, "V-1234/2020");
        EXPECT_THAT(office.fieldsOf("najdiListinuVeSbirceListin"), IsEmpty());
        enter(order, Deeds::Proceeding, "v-1234/2020-101");
        press(order, Dlg::Add);
        QTest::keyClick(control<Grid>(order, Dlg::Hits), Qt::Key_A, Qt::ControlModifier);
        press(order, Dlg::Add);
        person.willAnswer({Yes});
        orderAndDownload(order);
    });
    EXPECT_THAT(savedFiles(), ElementsAre("LISTINY/12341_V-1234_2020-101.pdf", "LISTINY/12342_V-1234_2020-101.pdf"));
}
