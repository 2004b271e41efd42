#include "datacard/card.h"
#include "fixture.h"

#include "support/matchers.h"
#include "valuation/open/loadjob.h"

using testing::ElementsAre;
using testing::IsEmpty;
using user::Answer;

static KN_Vlastnik owner(quint64 id, const char *surname, quint64 denominator, quint32 type = 30)
{
    return {{.id = id, .char_os = 2, .prijmeni = surname, .jmeno = "Jan"}, type, 1, denominator};
}

static std::vector<quint64> valuedOwners(const LV_Item &sheet)
{
    std::vector<quint64> ids;
    for (const PosudekVlItem &valued : sheet.entry()->VL_LIST)
        ids.push_back(valued.VL_ID);
    return ids;
}

TEST_F(Inspector, ShowsOwnersInTheOrderOfTheSheet)
{
    LV_Item &sheet = addSheet(brtnice, 7);
    sheet.Obec = 586943;
    sheet.Platnost = QDateTime({2026, 3, 5}, {8, 4, 9});
    KN_Vlastnik person = owner(1, "Malý", 2), company = owner(2, "", 4), couple = owner(3, "", 0, 31);
    person.titul_pred = "Ing.";
    person.titul_za = "CSc.";
    person.rc6 = 30230;
    person.rc7 = "0033";
    person.adresa[0] = {.nazev_ulice = "Dlouhá", .cislo_domovni = 12, .cislo_orientacni = "3a", .obec = "Jihlava"};
    company.char_os = 11;
    company.nazev = "Statek";
    company.ico = 1350;
    company.ico_doplnek = 2;
    couple.char_os = 1;
    couple.bsm1 = {.id = 8, .prijmeni = "Král", .jmeno = "Petr"};
    couple.bsm2 = {.id = 9, .prijmeni = "Králová", .jmeno = "Eva"};
    KN_Vlastnik unknown = owner(5, "Nikdo", 1, 9999);
    unknown.char_os = 9999;
    sheet.Vlastnici = {person, company, couple, owner(4, "Velký", 4), unknown};

    show({.property = sheet.key(), .solar = SolarVypocet()}); // a sheet is shown alone
    EXPECT_EQ(groups(), "List vlastnictví|30 Vlastnické právo|31 Zástavní právo|30 Vlastnické právo|9999 ");
    EXPECT_EQ(group("List vlastnictví"), "KÚ: 612952  Brtnice\nLV: 7\nPlatnost: 05.03.2026 08:04:09\n"
                                         "Obec: 586943  Brtnice\nOkres: CZ0632  Jihlava\nKraj: CZ063  Kraj Vysočina\n"
                                         "Vlastníků: 3\nOceň. podíl: není určen !\n");
    EXPECT_EQ(group("30 Vlastnické právo"),
              "[Ing. Malý Jan CSc.]\n Jméno: Ing. Malý Jan CSc.\n RČ: 030230/0033\n Ulice: Dlouhá 12/3a\n"
              " Obec: Jihlava\n Podíl: 1/2\n"
              "[Statek]\n Název: Statek\n IČO: 00001350 / 2\n Ulice: \n Obec: \n Podíl: 1/4\n");
    EXPECT_EQ(group("31 Zástavní právo"), "[SJ Král Petr, Králová Eva]\n Ulice: \n Obec: \n");
    EXPECT_EQ(group("9999 "), "");
    EXPECT_THAT(links(), IsEmpty());

    g_Posudek.sheets->list.AddValuedOwner(brtnice, 7, 4, 1, 4);
    g_Posudek.sheets->list.AddValuedOwner(brtnice, 7, 1, 1, 2);
    pane.ShowSelection();
    EXPECT_THAT(group("List vlastnictví"), mentions("Oceň. podíl: 1 / 4\r\n1 / 2\n"));
    EXPECT_EQ(group("Velký Jan"), "Jméno: Velký Jan *\nRČ:  *\nUlice:  *\nObec:  *\nPodíl: 1/4 *\n");

    show(PropertyKey{brtnice, 8, PropertyKind::Sheet});
    EXPECT_EQ(groups(), "");
}

TEST_F(Inspector, SetsAndClearsValuedShares)
{
    LV_Item &sheet = addSheet(brtnice, 1), &other = addSheet(poruba, 2), &ownedAlone = addSheet(poruba, 3);
    sheet.Vlastnici = {owner(1, "Malý", 3), owner(2, "Velký", 3)};
    sheet.Vlastnici[1].citatel = 2;
    other.Vlastnici = {owner(1, "Malý", 8), owner(3, "Cizí", 2)};
    ownedAlone.Vlastnici = {owner(1, "Malý", 1)};
    show(sheet.key());

    activate("Podíl: 1/3");
    EXPECT_THAT(sample.user.heard,
                ElementsAre("Nastavit u LV 1 oceňovaný podíl na\r\n\r\n1 / 3\r\n\r\nPodíl osoby:\r\n\r\nMalý Jan"));
    EXPECT_THAT(valuedOwners(sheet), IsEmpty());

    sample.user.willAnswer({Answer::Yes, Answer::No});
    activate("Podíl: 1/3");
    EXPECT_EQ(sample.user.heard.last(), "Nastavit podíl osoby Malý Jan\r\n i na dalších LV ?\r\n\r\nLV 2 Poruba  1/8");
    EXPECT_THAT(valuedOwners(sheet), ElementsAre(1));
    EXPECT_THAT(valuedOwners(other), IsEmpty());

    g_Posudek.sheets->list.changed = false;
    sample.user.willAnswer({Answer::Yes});
    activate("Podíl: 1/3");
    EXPECT_EQ(sample.user.heard.last(),
              "Zrušit u LV 1 oceňovaný podíl \r\n\r\n1 / 3\r\n\r\nPodíl osoby:\r\n\r\nMalý Jan");
    EXPECT_THAT(valuedOwners(sheet), IsEmpty());
    EXPECT_TRUE(g_Posudek.sheets->list.changed);

    // The last of all owners: the whole sheet is valued, and isn't offered as another one.
    sample.user.willAnswer({Answer::Yes, Answer::Yes, Answer::Yes});
    activate("Podíl: 2/3");
    activate("Podíl: 1/3");
    EXPECT_TRUE(sample.user.heard.at(sample.user.heard.size() - 2)
                    .endsWith("Malý Jan\r\n\r\nSpolu s dosud vybranými podíly: 2 / 3 + 1 / 3, tedy celek."));
    EXPECT_TRUE(sample.user.heard.last().endsWith("?\r\n\r\nLV 2 Poruba  1/8"));
    EXPECT_THAT(valuedOwners(sheet), IsEmpty());
    EXPECT_THAT(valuedOwners(other), ElementsAre(1));
    EXPECT_THAT(valuedOwners(ownedAlone), IsEmpty());
}

TEST_F(Inspector, CountsOnlyOwnersAndOffersOnlyTheirShares)
{
    LV_Item &sheet = addSheet(brtnice, 1);
    for (const quint32 type : {30, 92, 143, 144, 194, 193, 221, 284, 285, 24})
        sheet.Vlastnici.push_back(owner(type, "Malý", type, type));
    show(sheet.key());
    EXPECT_THAT(group("List vlastnictví"), mentions("Vlastníků: 5\n"));
    for (const KN_Vlastnik &person : sheet.Vlastnici)
        activate(QString("Podíl: 1/%1").arg(person.TYP_VZTAHU));
    QStringList offered;
    for (const QString &question : sample.user.heard)
        offered += question.section("\r\n\r\n", 1, 1);
    EXPECT_EQ(offered.join(", "), "1 / 30, 1 / 143, 1 / 194, 1 / 221, 1 / 284");
}

TEST_F(Inspector, ChoosesTheOwnerOfAnOverviewForAllItsSheets)
{
    LV_Item &sheet = addSheet(brtnice, 1), &other = addSheet(poruba, 2);
    g_Posudek.sheets->list.LV.pop_back();
    PosudekLVitem &entry = g_Posudek.sheets->list.LV.back();
    entry = {.Typ = PosudekLVitem::Overview, .sheets = {{brtnice, 1}, {poruba, 2}}, .owner = 1};
    sheet.source = other.source = SheetSource::Overview;
    sheet.Vlastnici = {owner(1, "Malý", 6)};
    other.Vlastnici = {owner(1, "Malý", 2)};
    show(other.key());
    EXPECT_THAT(group("List vlastnictví"), mentions("Oceň. podíl: oceněn celek !\n"));

    sample.user.willAnswer({Answer::Yes});
    activate("Podíl: 1/2");
    EXPECT_THAT(sample.user.heard,
                ElementsAre(mentions("u všech LV přehledu vlastnictví ?\r\n\r\nU LV 2 je to\r\n\r\n1 / 2")));
    EXPECT_THAT(group("List vlastnictví"), mentions("Oceň. podíl: 1 / 2\n"));
    show(sheet.key());
    EXPECT_THAT(group("List vlastnictví"), mentions("Oceň. podíl: 1 / 6\n"));
    sample.user.willAnswer({Answer::Yes});
    activate("Podíl: 1/6");
    EXPECT_THAT(entry.VL_LIST, IsEmpty());
}

TEST_F(Inspector, CardsAndRelationsOfAllChangedSheetsFollowTheShare)
{
    LV_Item &house = sample.addSheet("house_with_garden.xml");
    const PropertyKey parcel = house.key(&house.Parcely.at(0));
    house.Vlastnici.push_back(owner(1, "Malý", 4));
    for (KN_JPV &relation : house.CastC)
        relation.Povinni.Osoby = {house.Vlastnici.front()};
    show(parcel);
    ASSERT_THAT(group("Právní vztahy z LV (B1,C,D)"), mentions("\r\nC  Povinná"));

    LV_Item &elsewhere = addSheet(poruba, 1);
    elsewhere.Vlastnici = {owner(1, "Malý", 3), owner(2, "Velký", 2)};
    show(elsewhere.key());
    sample.user.willAnswer({Answer::Yes, Answer::Yes});
    activate("Podíl: 1/3");

    EXPECT_EQ(sample.card<DKartaStavba>().CenyRekap.withShare(1000), 250);
    show(parcel);
    EXPECT_THAT(group("Právní vztahy z LV (B1,C,D)"), testing::Not(mentions("\r\nC  Povinná")))
        << "those burden the others";
}

TEST_F(Inspector, ActsOnSheetsThatWereLoadedAnew)
{
    const PropertyKey farm = sample.addSheet("farm.xml").key();
    show(farm);
    ASSERT_TRUE(g_Posudek.Save());
    StartLoad(g_Posudek);
    sample.user.willAnswer({Answer::Yes});
    activate("Podíl: ");
    EXPECT_EQ(valuedOwners(sample.sheet()).size(), 1);

    g_Posudek.RemoveLV(sample.sheet());
    sample.user.heard.clear();
    activate("Podíl: ");
    EXPECT_THAT(sample.user.heard, IsEmpty());
}
