#include "wsdp/deedorder.h"
#include "wsdp/search.h"
#include "wsdp_test.h"

class Search : public WsdpTest {
protected:
    void SetUp() override { logIn(); }
    const KN_Rizeni rizeni{"V", 1234, 2020, 101};
};

TEST_F(Search, FindsParcelsBuildingsAndUnits)
{
    const CUZK_WSDP_Parcely parcels = findParcels({house.KU_Kod, 418, 0, {5, 9, 2001}});
    ASSERT_THAT(parcels, SizeIs(1));
    EXPECT_EQ(parcels[0].VYMERA_PARCELY, 386u);
    EXPECT_EQ(parcels[0].stavba.FormatText(), "Větrný Jeníkov, č.p. 212");
    EXPECT_EQ(findParcels({house.KU_Kod, 419, 2, {4, 9, 2001}}).at(0).number(), "419/2");
    EXPECT_EQ(findParcels({farm.KU_Kod, 1450, 0, DateDMY::today()}).at(0).number(), "PZE 1450");
    EXPECT_THAT(office.fieldsOf("najdiParcelu"),
                ElementsAre("katastrUzemiKod=781118 kmenoveCislo=418 datumK=2001-09-05T00:00:00",
                            "katastrUzemiKod=781118 kmenoveCislo=419 poddeleni=2",
                            "katastrUzemiKod=612952 kmenoveCislo=1450"));

    const WsdpBuilding building = findBuildings({parcels[0].stavba.CAOBCE_KOD, 1, 212}).at(0);
    EXPECT_EQ(building.FormatTextWithLv(true), "Větrný Jeníkov, č.p. 212, rodinný dům k.ú. Větrný Jeníkov");
    EXPECT_EQ(building.parcela.number(), "418");
    EXPECT_EQ(building.sheet().lvId, houseId);

    const WsdpBuildingQuery block{414085, 1, 5566};
    EXPECT_THAT(findUnits(block), SizeIs(40));
    EXPECT_EQ(findUnits(block, WsdpUnit::numberFromText("5566/19")).at(0).number(), "5566/19");
    EXPECT_EQ(office.fieldsOf("najdiJednotku").last(),
              "castObceKod=414085 typStavbyKod=1 cisloDomovni=5566 cisloJednotky=55660019");
    EXPECT_THAT(person.heard, IsEmpty());
}

TEST(TypedNumbers, AreReadAsPeopleWriteThem)
{
    const std::pair<const char *, const char *> parcels[] = {
        {"418", "418/0"}, {" 418 / 2 ", "418/2"}, {"st. 77/1", "77/1"}, {"", ""}, {"418/", ""}, {"418,2", ""},
    };
    for (const auto &[typed, read] : parcels) {
        const auto query = WsdpParcelQuery::fromText(typed);
        EXPECT_EQ(query ? QString("%1/%2").arg(query->kmenoveCislo).arg(query->poddeleni) : "", read) << typed;
    }
    const std::pair<const char *, const char *> proceedings[] = {
        {"V-1234/2020-101", "V-1234/2020-101"},
        {" or 7 / 2019 – 306", "OR-7/2019-306"},
        {"V-1234/20-101", ""},
        {"V-1234/2020", ""},
    };
    for (const auto &[typed, read] : proceedings) {
        const auto rizeni = proceedingFromText(typed);
        EXPECT_EQ(rizeni ? rizeni->label() : "", read) << typed;
    }
}

TEST_F(Search, AParcelLeadsToTheSheetsOfItsBuildingAndItsBuildingRight)
{
    const auto otherSheets = [this](int ofBuilding, int ofRight) {
        const QString hit = "<ParcelaList><Parcela><katuzeKod>781118</katuzeKod><kmenoveCislo>9</kmenoveCislo>"
                            "<lvId>1</lvId><stavba><lvId>%1</lvId></stavba><pravoStavby><lvId>%2</lvId></pravoStavby>"
                            "</Parcela></ParcelaList>";
        office.refuse("najdiParcelu", WsdpServer::message(0, "INFORMACE", hit.arg(ofBuilding).arg(ofRight)));
        QStringList texts;
        for (const WSDP_LV_Item &sheet : findParcels({house.KU_Kod, 9}).at(0).otherSheets())
            texts += QString::number(sheet.lvId) + ' ' + sheet.property;
        return texts;
    };
    EXPECT_THAT(otherSheets(1, 0), IsEmpty());
    EXPECT_THAT(otherSheets(2, 0), ElementsAre("2 stavba na parcele 9 k.ú. Větrný Jeníkov"));
    EXPECT_THAT(otherSheets(3, 3), ElementsAre("3 právo stavby k parcele 9 k.ú. Větrný Jeníkov"));
}

TEST_F(Search, TellsWhyThereIsNothing)
{
    findParcels({house.KU_Kod, 9});
    office.refuse("najdiParcelu", WsdpServer::message(0, "INFORMACE"));
    findParcels({house.KU_Kod, 9});
    stopDuring("najdiParcelu");
    EXPECT_THAT(findParcels({house.KU_Kod, 418}), IsEmpty());
    EXPECT_THAT(person.heard, ElementsAre(Says("392"), "Nic nebylo nalezeno."));

    person.heard.clear();
    const std::size_t calls = office.calls().size();
    findParcels({house.KU_Kod, 418, 1000});
    findBuildings({0, 1, 5});
    findPersons({.rc = "12345"});
    findPersons({.jmeno = "Jan", .prijmeni = "Novák"});
    EXPECT_THAT(person.heard, ElementsAre("Poddělení parcely: zadejte číslo od 1 do 999.", "Část obce: údaj chybí.",
                                          Says("Rodné číslo"), Says("datum narození")));
    EXPECT_EQ(office.calls().size(), calls);
}

TEST_F(Search, FindsPersonsInThreeWays)
{
    const auto rows = [](const WsdpPersonQuery &query) {
        QStringList texts;
        for (const WsdpPerson &hit : findPersons(query))
            texts += QString("%1|%2|%3|%4").arg(hit.osId).arg(hit.name, hit.identification, hit.address);
        return texts;
    };
    EXPECT_THAT(rows({.ico = 123456, .nazev = " A & B ", .rc = "6652300106"}),
                ElementsAre("850700707|Pohádka, s.r.o.|00123456|Vymyšlená 14, 58901 Třešť"));
    EXPECT_THAT(
        rows({.rc = "665230/0106"}),
        ElementsAre(
            "850600707|MUDr. Pohádková Rozálie|665230|Vymyšlená 14, 58901 Třešť",
            "850900707|SJM Pohádka Kryšpín a MUDr. Pohádková Rozálie|640230, 665230|Vymyšlená 14, 58901 Třešť"));
    rows({.jmeno = "Rozálie", .prijmeni = "Pohádková", .datumNarozeni = {28, 2, 1966}});
    EXPECT_THAT(office.fieldsOf("najdiOS"), ElementsAre("ico=123456 nazev=A & B", "rc=6652300106",
                                                        "jmeno=Rozálie prijmeni=Pohádková datumNarozeni=1966-02-28"));
}

TEST_F(Search, AHitsSheetIsListedOnceAndOnlyAFreeAccountLearnsItsNumber)
{
    const WSDP_LV_Item sheet = findParcels({house.KU_Kod, 418}).at(0).sheet();
    EXPECT_TRUE(addSheetOfHit(sheet));
    EXPECT_FALSE(addSheetOfHit(findParcels({house.KU_Kod, 419}).at(0).sheet()));
    EXPECT_FALSE(addSheetOfHit({}));
    EXPECT_EQ(wsdpOrderLists().sheets.items.at(0).subject().FormatText(), "LV: parcela 418 k.ú. Větrný Jeníkov");
    EXPECT_THAT(office.fieldsOf("dejNahledLV"), IsEmpty());

    logIn(WsdpAccount::Free);
    EXPECT_TRUE(addSheetOfHit(sheet));
    EXPECT_EQ(wsdpOrderLists().sheets.items.at(0).subject().FormatText(), "LV 212 k.ú. Větrný Jeníkov");
    EXPECT_FALSE(wsdpOrderLists().sheets.add(house));
}

TEST_F(Search, ADeedOfARelationComesOnTheListOnce)
{
    const auto &deeds = wsdpOrderLists().deeds.items;
    const KN_JPV_Listina known{.LISTIN_ID = 12341, .tlist = "Smlouva kupní", .IDENT_RIZENI = rizeni};
    const KN_JPV_Listina unknown{.IDENT_RIZENI = rizeni}, another{.IDENT_RIZENI = {"Z", 7, 2019, 306}};
    person.willAnswer({No, Yes, Yes, Yes, No, Yes, No, Yes, No, Yes, No});

    EXPECT_FALSE(offerDeedForOrder(known));
    EXPECT_THAT(deeds, IsEmpty());
    EXPECT_TRUE(offerDeedForOrder(known));
    EXPECT_FALSE(offerDeedForOrder(known));
    EXPECT_THAT(person.heard.last(), Says("Listina už je v seznamu"));
    EXPECT_FALSE(offerDeedForOrder(unknown));
    EXPECT_THAT(person.heard.last(), Says("Listina byla přidána"));
    EXPECT_FALSE(offerDeedForOrder(unknown));
    EXPECT_THAT(person.heard.last(), Says("Listina už je v seznamu"));
    EXPECT_THAT(deeds, SizeIs(2));
    offerDeedForOrder(another);
    EXPECT_THAT(person.heard.last(), Says("přidáno 2 listin.\r\nPod kódem řízení Z-7/2019-306"));
    EXPECT_EQ(deeds.at(2).popis, "Smlouva kupní ze dne 2.3.2020");
    EXPECT_EQ(office.fieldsOf("najdiListinuVeSbirceListin").last(),
              "rizeniTyp=Z poradoveCislo=7 rok=2019 praresKod=306");

    g_WsdpLogin.logOut();
    EXPECT_FALSE(offerDeedForOrder(known));
    EXPECT_THAT(person.heard.last(), Says("se přihlaste"));
}
