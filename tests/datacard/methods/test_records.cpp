#include "cards.h"
#include "support/record_check.h"

using testing::ElementsAre;

TEST(CardRecords, KeepEveryField)
{
    knowListItems<KN_OchranaNem, KN_ParcelaBase, KN_Stavba_Ex, KN_Parcela_Ex>();
    expectEveryFieldKept<DKarta_Ceny, DKarta_PENB, DKarta_Provedeni_Konstrukce, DKarta_Provedeni, DKarta_TechStav,
                         DKarta_Podlazi, DKarta_Prostor, DKarta_Nakladova, DKarta_NakladovaP, DKarta_PozOdpocet,
                         DKarta_Vymera_Item, DKarta_Vymera_Cena, DKarta_Vymery, DKarta_PorovnavaciP_Item,
                         DKarta_PorovnavaciP, DKarta_VynosNajemce, DKarta_VynosPronajate, DKarta_VynosNepronajate,
                         DKarta_VynosVydaje, TakenOverArea, DKarta_Vynosova, DKarta_Jednotka_Popis, DKarta_Jedn_Stani,
                         DKarta_Predzahradka, DKarta_Jedn_Prislusenstvi, DKarta_Jedn_Nakladova, DKartaStavba,
                         DKartaParcela, DKartaJednotka, DKartaPS>();
}

TEST(CardRecords, HaveTheFormOfStoredFiles)
{
    DKartaParcela card;
    card.PorovnavaciP.porovnavaci_cena_m2 = 12.5;
    XmlDocument document;
    const XmlNode root = document.createRoot(DKartaParcela::element);
    WriteXml(card, root);

    QStringList tags;
    for (XmlNode child : root.children())
        tags << child.tag();
    EXPECT_EQ(tags.join(' '), "KU IdKN DK_Typ DK_Version Nazev ke_dni KursEUR CenyRekap KN_ParcelaBase KN_Stavba "
                              "Parcela Popis NakladovaP PorovnavaciP VynosovaMetoda");
    EXPECT_STREQ(root.raw("DK_Version"), "101");
    EXPECT_STREQ(root.raw("ke_dni"), "0000-00-00");
    EXPECT_STREQ(root.at("CenyRekap|soucasna_metoda_lock").raw(), "-1");
    EXPECT_STREQ(root.at("CenyRekap|Cena").raw(), "0.00");
    EXPECT_STREQ(root.at("CenyRekap|MetodikaCena_Budouci|Nakladova").raw(), "1");
    EXPECT_STREQ(root.at("PorovnavaciP|porovnavaci_cena_m2").raw(), "12.5000");
}

TEST(CardRecords, WhatAFileLacksHasItsDefaults)
{
    XmlDocument document;
    ASSERT_TRUE(document.parse("<DK_Jednotka><CenyRekap><Cena>5</Cena></CenyRekap>"
                               "<PENB><DuvodNezajisteniPENB>7</DuvodNezajisteniPENB></PENB>"
                               "<Jednotka_Nakladova><vymera>61</vymera></Jednotka_Nakladova></DK_Jednotka>"));
    DKartaJednotka card;
    card.changed = true;
    card.CenyRekap.soucasna_metoda_lock = Method::Income;
    card.Prislusenstvi.Stani_venkovni.used = true;
    card.Nakladova.vymera_zdroj = DKarta_Jedn_Nakladova::EnteredArea;
    ReadXml(card, document.root());

    EXPECT_FALSE(card.changed);
    EXPECT_EQ(card.CenyRekap.soucasna_metoda_lock, Method::None);
    EXPECT_FALSE(card.Prislusenstvi.Stani_venkovni.used);
    EXPECT_EQ(card.Nakladova.vymera_zdroj, DKarta_Jedn_Nakladova::FloorArea);
    EXPECT_EQ(*card.PENB.DuvodNezajisteniPENB_txt, "PENB je pro klienta příliš drahý");
}

TEST(CardRecords, KeepTheirKindWhenAnotherCardsBaseIsAssigned)
{
    DKartaParcela parcel;
    parcel.Nazev = "St. 45";
    DKartaStavba building;
    building.NazevStavby = "dílna";
    DKartaBase &base = building;
    base = parcel;

    EXPECT_EQ(base.as<DKartaStavba>(), &building);
    EXPECT_EQ(base.as<DKartaParcela>(), nullptr);
    EXPECT_EQ(base.GetDisplayName(), "St. 45 (dílna)");
    EXPECT_EQ(DKartaStavba(building).GetKind(), CardKind::Building);
}

TEST(CardRecords, RowsAreSortedOnce)
{
    DKartaJednotka card;
    auto &rooms = card.Vymery.Vymery;
    rooms = {areaOf(100, 1, 0, NP(2)), areaOf(110, 2), areaOf(100, 3), areaOf(100, 4), areaOf(100, 5)};
    rooms[2].nazev = "WC";
    auto &leases = card.Vynosova.Pronajate;
    auto &vacant = card.Vynosova.Nepronajate;
    leases = {areaOf<DKarta_VynosPronajate>(100, 1, 0, NP(2)), areaOf<DKarta_VynosPronajate>(110, 2, 0, PP(1))};
    vacant = {areaOf<DKarta_VynosNepronajate>(110, 1), areaOf<DKarta_VynosNepronajate>(100, 2)};
    const auto areas = [](const auto &rows) {
        std::vector<double> list;
        for (const AreaRow &row : rows)
            list.push_back(row.vymera);
        return list;
    };

    EXPECT_TRUE(card.sortRows());
    EXPECT_THAT(areas(rooms), ElementsAre(4, 5, 3, 2, 1));
    EXPECT_THAT(areas(leases), ElementsAre(2, 1));
    EXPECT_THAT(areas(vacant), ElementsAre(2, 1));
    EXPECT_FALSE(card.sortRows());
}
