// How cards come to be: from the sheets, for the future state, in place of another kind and as copies.
#include "cadastre/territory/ruianmanager.h"
#include "cardfiles.h"
#include "datacard/store/cardchanges.h"
#include "datacard/store/cardcreation.h"
#include "foundation/notices.h"
#include "support/ruian_world.h"
#include "support/sample_territories.h"
#include "valuation/head.h"
#include "valuation/methodology.h"
#include "valuation/open/propertysets.h"

using testing::IsEmpty;

namespace {

class CardCreation : public CardFiles {
protected:
    // The card of a building right on which nothing stands.
    DKartaBase &vacantRight()
    {
        sheetOf("building_right.xml").PravaStavby[0].SOUCASTI_STAVBA = {};
        g_DKarty.Delete(CardKind::Building, keyOf(buildingRight));
        return *provideCard(g_DKarty, g_Posudek, buildingRight);
    }
};

} // namespace

TEST_F(CardCreation, EachValuedPropertyGetsTheCardOfItsKind)
{
    const KN_Parcela_Ex &parcel = sheetOf("house_with_garden.xml").Parcely[0];
    EXPECT_EQ(houseCard().DK_Typ, CardType::BuildingOnParcel);
    EXPECT_EQ(houseCard().Nazev, parcel.FormatText(true));
    EXPECT_EQ(houseCard().stavbaKN.IdKN, parcel.SOUCASTI_STAVBA.IdKN);
    EXPECT_EQ(houseCard().PorovnavaciP.PlochaZ.druh, parcel.DRUPOZ_KOD);
    EXPECT_TRUE(houseCard().ke_dni.isSet() && houseCard().inSubject && houseCard().Vymery.zap_plochy);
    EXPECT_FALSE(g_DKarty.find<DKartaParcela>(keyOf(house)));
    EXPECT_EQ(fieldCard().DK_Typ, CardType::Parcel);
    EXPECT_EQ(fieldCard().PorovnavaciP.PlochaZ.druh, 2u);
    EXPECT_EQ(flatCard().DK_Typ, CardType::Unit);
    EXPECT_TRUE(flatCard().stavbaKN.exists() && flatCard().parcelaKN.IdKN);
    EXPECT_EQ(buildingRightCard().DK_Typ, CardType::BuildingOfRight);

    notices::deliverPosted();
    QObject inspector;
    int timesTold = 0;
    notices::receive(Notice::ValuesChanged, &inspector, [&timesTold](const ValuesNotice &) { ++timesTold; });
    EXPECT_EQ(vacantRight().DK_Typ, CardType::BuildingRight);
    notices::deliverPosted();
    EXPECT_EQ(timesTold, 1);
    EXPECT_NE(card<DKartaPS>(buildingRight).parcelaKN.IdKN, 0u);
    EXPECT_TRUE(textOf(pathOf("PS", buildingRight)).contains("<DK_Jednotka>"));

    EXPECT_EQ(provideCard(g_DKarty, g_Posudek, house), &houseCard());
    EXPECT_FALSE(provideCard(g_DKarty, g_Posudek, {house.territory, house.sheet, PropertyKind::Unit, 5}));
}

TEST_F(CardCreation, MissingLandCardsAreMadeOnDemand)
{
    LV_Item &farm = sheetOf("farm.xml");
    KN_Parcela_PZE &old = farm.ParcelyZE.at(0);
    static_cast<KN_ParcelaBase &>(old) = {.IdKN = old.IdKN, .druh_cis = 1, .par_cis = 125, .podd_cis = 3};
    KN_Parcela_Ex &built = *std::ranges::find(farm.Parcely, true, &KN_Parcela_Ex::hasBuildingPart);
    g_Posudek.sheets->setValued(farm, {&old, &built}, true);
    CreateMissingDataCards(g_DKarty, g_Posudek);
    EXPECT_EQ(card<DKartaParcela>(farm.key(&old)).DK_Typ, CardType::OldParcel);
    EXPECT_TRUE(textOf(pathOf("P", farm.key(&old))).contains("<Nazev>St. 125/3<"));
    EXPECT_EQ(g_DKarty.all().size(), 7u);
}

TEST_F(CardCreation, TheRegisterDescribesBuildingsAndTheHousesOfUnits)
{
    const RuianWorld world;
    CUZK_RUIAN_Manager_KU area = world.records(0);
    area.stavby[0].Vytah = 1;
    area.stavby[0].ObProstor = 800;
    area.stavby[1].Podlazi = 1;
    area.stavby[1].ZPlocha = 0;
    area.stavby[2].IsKnId = 0;
    world.writeArea(place.path(), area);
    g_RuianManager.setup(place.path(), {});
    ASSERT_EQ(g_RuianManager.provideKU(area.KOD, ForValuation), RuianLoaded);
    LV_Item sheet(g_Posudek.sheets->list);
    sheet.KU_Kod = area.KOD;
    const auto cardOf = [&](auto property) { return CreateMissingCard(g_DKarty, g_Posudek, sheet, &property); };
    const auto building = [&area](int index, quint32 use) {
        return KN_Stavba_Ex{{.IdKN = area.stavby[index].IsKnId, .ZPVYBU_KOD = use}, {}, {}, {{area.parcely[index].Id}}};
    };

    const auto &first = *cardOf(building(0, 7))->as<DKartaStavba>();
    EXPECT_EQ(first.DK_Typ, CardType::Building);
    EXPECT_EQ(first.parcelaRUIAN.Id, area.parcely[0].Id);
    EXPECT_EQ(first.Prostor.zplocha_1NP_r, 120);
    EXPECT_EQ(first.Prostor.obestaveny_prostor_r, 800);
    EXPECT_EQ(first.Prostor.NP_pocet, 0u);
    EXPECT_EQ(first.TechStav.Dokonceni, (DateDMY{1, 6, 1985}));
    const auto &second = *cardOf(building(1, 18))->as<DKartaStavba>();
    EXPECT_EQ(second.Prostor.zplocha_1NP_r, area.stavby[1].ComputeBuiltUpArea());
    EXPECT_EQ(second.Prostor.NP_pocet, 1u);
    EXPECT_FALSE(second.Vymery.zap_plochy);

    KN_Jednotka unit = {.CISLO_JEDNOTKY = 7, .CISLO_BUDOVY = 152, .Stavby = {building(0, 6)}};
    for (const quint32 use : {1, 3, 4, 5, 6, 8, 9, 10}) {
        unit.IdKN = unit.ZPVYJE_KOD = use;
        const auto &made = *cardOf(unit)->as<DKartaJednotka>();
        EXPECT_EQ(made.Vymery.zap_plochy, use == 1 || use == 6 || use == 9) << use;
        EXPECT_EQ(made.Nazev, "152/7");
        EXPECT_EQ(made.Jednotka_Popis.vytah, "Ano");
        EXPECT_EQ(made.Jednotka_Popis.dum_np, 2u);
    }
    EXPECT_EQ(cardOf(KN_Jednotka{.IdKN = 99})->as<DKartaJednotka>()->stavbaRUIAN.Id, 0u) << "has no house";
}

TEST_F(CardCreation, WhatTheRegisterCouldNotTellComesOnceItCan)
{
    ASSERT_EQ(houseCard().stavbaRUIAN.Id, 0u);
    houseCard().Prostor.NP_pocet = 3;
    houseCard().changed = true;
    const SampleTerritories territories;
    g_Posudek.Save();
    reopen();
    const auto storeysAndArea = [this] {
        return std::pair(houseCard().Prostor.NP_pocet, houseCard().Prostor.zplocha_1NP_r > 0);
    };
    Adresa &address = g_Posudek.head->adresa;
    EXPECT_EQ(storeysAndArea(), std::pair(3u, true));
    EXPECT_TRUE(address.CisloDomovni && address.POS_X != 0);
    EXPECT_FALSE(houseCard().changed);

    houseCard().Prostor.zplocha_1NP_r = 0;
    address.CisloDomovni = 0;
    houseCard().changed = g_Posudek.head->changed = true;
    g_Posudek.Save();
    reopen();
    EXPECT_EQ(storeysAndArea(), std::pair(3u, false)) << "deleted by the appraiser";
    EXPECT_EQ(address.CisloDomovni, 0u);
}

TEST_F(CardCreation, AnImportedBuildingKeepsItsCardWhenItsExtractComes)
{
    const KN_Parcela_Ex parcel = sheetOf("house_with_garden.xml").Parcely[0];
    g_Posudek.RemoveLV(sheetOf("house_with_garden.xml"));
    g_DKarty.Delete(CardKind::Building, keyOf(house));
    KN_Stavba_Ex building{parcel.SOUCASTI_STAVBA};
    building.KATUZE_KOD = house.territory;
    AddRUIANStavba(*g_Posudek.sheets, {building});
    LV_Item &set = *g_Posudek.sheets->FindNemByIdKN(house.territory, building.IdKN)->sheet;
    const PropertyKey imported = set.key(&set.Stavby[0]);
    auto &card = *provideCard(g_DKarty, g_Posudek, imported)->as<DKartaStavba>();
    card.Popis = "Zateplený dům";
    card.changed = true;
    CreateFutureCard(g_DKarty, g_Posudek, card, CardKind::Building);
    g_Posudek.SetMainNem(building.IdKN);
    g_Posudek.head->adresa.UliceNazev = "Psaná rukou";
    g_Posudek.Save();

    {
        const LoadNews news;
        load("house_with_garden.xml");
        EXPECT_EQ(news.text, "") << "nothing is lost";
    }
    EXPECT_EQ(houseCard().Popis, "Zateplený dům");
    EXPECT_EQ(houseCard().DK_Typ, CardType::BuildingOnParcel);
    EXPECT_EQ(houseCard().parcelaKN.IdKN, parcel.IdKN);
    EXPECT_TRUE(houseCard().inSubject);
    EXPECT_TRUE(g_DKarty.find<DKartaStavba>(keyOf(house, true)));
    EXPECT_FALSE(g_DKarty.find(keyOf(imported)) || g_DKarty.find(keyOf(imported, true)));
    EXPECT_THAT(files(QString("*_%1.xml").arg(imported.id)), IsEmpty());
    EXPECT_EQ(g_Posudek.sheets->GetMainNemId(), house.id);
    EXPECT_EQ(g_Posudek.head->adresa.UliceNazev, "Psaná rukou");
}

TEST_F(CardCreation, ABuildingIsAllItsRegisteredObjectsAndAUnitLiesInOneOfThem)
{
    const RuianWorld world;
    CUZK_RUIAN_Manager_KU area = world.records(0);
    CUZK_RUIAN_Stavba &low = area.stavby[0], &high = area.stavby[1];
    low.CislaDomovni = {152};
    high.CislaDomovni = {154, 156};
    high.CO = 11;
    high.IsKnId = low.IsKnId;
    const auto describe = [](CUZK_RUIAN_Stavba &object, quint32 flats, quint32 storeys, quint32 area, quint32 volume) {
        object.Bytu = flats;
        object.Podlazi = storeys;
        object.ZPlocha = area;
        object.ObProstor = volume;
    };
    describe(low, 4, 1, 120, 800);
    describe(high, 36, 9, 300, 7200);
    world.writeArea(place.path(), area);
    g_RuianManager.setup(place.path(), {});
    ASSERT_EQ(g_RuianManager.provideKU(area.KOD, ForValuation), RuianLoaded);
    LV_Item sheet(g_Posudek.sheets->list);
    sheet.KU_Kod = area.KOD;
    KN_Stavba_Ex house{{.IdKN = low.IsKnId}, {}, {}, {{area.parcely[0].Id}}};
    KN_Jednotka unit = {.IdKN = 4711, .CISLO_JEDNOTKY = 7, .CISLO_BUDOVY = 156, .Stavby = {house}};

    const auto &whole = *CreateMissingCard(g_DKarty, g_Posudek, sheet, &house)->as<DKartaStavba>();
    EXPECT_EQ(std::tie(whole.Prostor.zplocha_1NP_r, whole.Prostor.obestaveny_prostor_r, whole.Prostor.NP_pocet),
              std::tuple(420, 8000, 0u));
    EXPECT_EQ(whole.stavbaRUIAN.Bytu, 40u);
    EXPECT_EQ(whole.stavbaRUIAN.houseNumbers(), "152, 154, 156");

    const auto &flat = *CreateMissingCard(g_DKarty, g_Posudek, sheet, &unit)->as<DKartaJednotka>();
    EXPECT_EQ(std::tie(flat.Jednotka_Popis.dum_np, flat.stavbaRUIAN.Bytu), std::tuple(9u, 36u));
    EXPECT_EQ(std::tuple(flat.stavbaRUIAN.houseNumbers(), flat.stavbaRUIAN.CO), std::tuple("156", 0u));
}

TEST_F(CardCreation, AFutureCardTakesWhatItsKindCanUse)
{
    vacantRight();
    using enum CardKind;
    struct Case {
        PropertyKey property;
        CardKind kind;
        const char *prefix; // null: there is no such card
        CardType type;
    };
    const Case cases[] = {
        {house, Building, "BS", CardType::BuildingOnParcel},
        {house, Parcel, "BP", CardType::Parcel},
        {house, Unit},
        {field, Building, "BS", CardType::BuildingOnParcel},
        {field, Parcel, "BP", CardType::Parcel},
        {field, Unit, "BJ", CardType::Unit},
        {field, BuildingRight},
        {flat, Unit, "BJ", CardType::Unit},
        {flat, Building},
        {buildingRight, Building, "BS", CardType::BuildingOfRight},
        {buildingRight, BuildingRight, "BPS", CardType::BuildingRight},
        {buildingRight, Parcel},
    };
    for (const auto &[property, kind, prefix, type] : cases) {
        SCOPED_TRACE(testing::Message() << property.id << " as " << int(kind));
        const DKartaBase &current = *g_DKarty.find(keyOf(property));
        const DKartaBase *future = CreateFutureCard(g_DKarty, g_Posudek, current, kind);
        ASSERT_EQ(future != nullptr, prefix != nullptr);
        EXPECT_EQ(g_DKarty.find(keyOf(property, true)), future);
        if (!future)
            continue;
        EXPECT_EQ(future->DK_Typ, type);
        EXPECT_TRUE(future->isFuture() && future->inSubject && !current.isFuture());
        EXPECT_EQ(future->ke_dni, current.ke_dni);
        EXPECT_EQ(textOf(pathOf(prefix, property)).contains("*budoucí*"), kind == Building);
        EXPECT_FALSE(CreateFutureCard(g_DKarty, g_Posudek, current, current.GetKind()));
        g_DKarty.Delete(kind, keyOf(property, true));
        EXPECT_THAT(files("B*"), IsEmpty());
    }
}

TEST_F(CardCreation, TheLandOfADemolishedHouseKeepsNothingOfItsValue)
{
    g_Posudek.metodika->soucasna.Porovnavaci_poz = 1;
    houseCard().NakladovaP.cena_m2 = 100;
    houseCard().PozOdpocet = {.Odpocet = true, .odpocet_hodnota = -50'000};
    houseCard().Prostor.obestaveny_prostor = 800;
    notices::send(Notice::CardMethodsChanged);
    const DKartaBase &land = *CreateFutureCard(g_DKarty, g_Posudek, houseCard(), CardKind::Parcel);
    const DKarta_Ceny &prices = land.CenyRekap;
    EXPECT_EQ(prices.NakladovaParcelaHodnota, 100 * houseCard().parcelaKN.VYMERA_PARCELY);
    EXPECT_EQ(prices.Cena_Budouci, 0);
    EXPECT_EQ(prices.obestaveny_prostor, 0);
    EXPECT_EQ(land.as<DKartaParcela>()->PorovnavaciP.PlochaZ.druh, houseCard().parcelaKN.DRUPOZ_KOD);
}

TEST_F(CardCreation, ThePlotOfAPlannedHouseKeepsItsValue)
{
    g_Posudek.metodika->soucasna.Porovnavaci_poz = 1;
    fieldCard().PorovnavaciP.PlochaZ.cena_m2 = 35;
    fieldCard().PorovnavaciP.Plocha1 = {.druh = category::ResidentialPlot, .vymera = 100, .cena_m2 = 1200};
    notices::send(Notice::CardMethodsChanged);
    ASSERT_GT(fieldCard().CenyRekap.Cena, 120'000);
    const DKartaBase &planned = *CreateFutureCard(g_DKarty, g_Posudek, fieldCard(), CardKind::Building);
    EXPECT_EQ(planned.CenyRekap.Cena_Budouci, fieldCard().CenyRekap.Cena);
}

TEST_F(CardCreation, AVacantPropertyBecomesABuildingOnlyWhenItsFileIsWritten)
{
    fieldCard().Popis = "kůlna";
    fieldCard().PorovnavaciP.PlochaZ.cena_m2 = 35;
    const QString name = fieldCard().Nazev;
    block(pathOf("S", field));
    EXPECT_FALSE(ChangeParcelaToStavba(g_DKarty, g_Posudek, fieldCard()));
    EXPECT_EQ(g_DKarty.GetCardKind(keyOf(field)), CardKind::Parcel);
    EXPECT_TRUE(FileExists(pathOf("P", field)));
    unblock(pathOf("S", field));

    block(pathOf("P", field));
    EXPECT_FALSE(ChangeParcelaToStavba(g_DKarty, g_Posudek, fieldCard()));
    EXPECT_FALSE(FileExists(pathOf("S", field)));
    EXPECT_EQ(user.heard.size(), 2);
    unblock(pathOf("P", field));

    EXPECT_TRUE(ChangeParcelaToStavba(g_DKarty, g_Posudek, fieldCard()));
    EXPECT_EQ(ChangeParcelaToStavba(g_DKarty, g_Posudek, vacantRight())->DK_Typ, CardType::BuildingOfRight);
    EXPECT_FALSE(ChangeParcelaToStavba(g_DKarty, g_Posudek, flatCard()));
    reopen();
    const auto &shed = card<DKartaStavba>(field);
    EXPECT_EQ(shed.Nazev, name + " souč. stavba nezapsaná v KN");
    EXPECT_EQ(shed.NazevStavby, "Stavba nezapsaná v KN");
    EXPECT_EQ(shed.Popis, "kůlna");
    EXPECT_EQ(shed.PorovnavaciP.PlochaZ.cena_m2, 35);
    EXPECT_EQ(g_DKarty.all().size(), 6u);
}

TEST_F(CardCreation, ACopyBringsNoNameThatNobodyTyped)
{
    auto &unrecorded = *ChangeParcelaToStavba(g_DKarty, g_Posudek, fieldCard());
    const auto nameAfterCopy = [](const char *own, const char *source) {
        DKartaStavba target, other;
        target.NazevStavby = own;
        other.NazevStavby = source;
        copyCardData(target, other, g_Posudek);
        return target.NazevStavby->toStdString();
    };
    const std::string preset = unrecorded.NazevStavby->toStdString();
    EXPECT_EQ(nameAfterCopy("Chata", preset.c_str()), "Chata");
    EXPECT_EQ(nameAfterCopy("Chata", "*budoucí*"), "Chata");
    EXPECT_EQ(nameAfterCopy(preset.c_str(), ""), preset);
    EXPECT_EQ(nameAfterCopy(preset.c_str(), "Garáž"), "Garáž");
    EXPECT_EQ(nameAfterCopy("Chata", ""), "");
}

TEST_F(CardCreation, ACopyLeavesTheCardItsPropertyAndState)
{
    auto &source = card<DKartaJednotka>(secondFlat);
    source.Nakladova = {.vymera_zdroj = DKarta_Jedn_Nakladova::EnteredArea, .vymera = 50, .cena_m2 = 30'000};
    source.CenyRekap.SB_stav = DKarta_Ceny::BothStates;
    source.SetValuedShare({.valuedOwners = 1, .share = 0.5, .sheet = &sheetOf("block_of_flats.xml")});
    source.Prislusenstvi.Stani_vnitrni = {.used = true, .stani = 1, .cena = 300'000};
    source.CenyRekap.Necenotvorna = true;
    source.CenyRekap.Podil_Vypocet = DKarta_Ceny::AdjustedShare;
    DKartaBase &future = *CreateFutureCard(g_DKarty, g_Posudek, flatCard(), CardKind::Unit);

    const auto others = otherCards(g_DKarty, future);
    ASSERT_EQ(others.size(), 1u);
    EXPECT_EQ(others[0].key, keyOf(secondFlat));
    EXPECT_EQ(others[0].text, source.GetDisplayName());
    EXPECT_THAT(otherCards(g_DKarty, card<DKartaParcela>(garden)), IsEmpty());

    EXPECT_FALSE(copyCardData(future, houseCard(), g_Posudek));
    EXPECT_TRUE(copyCardData(future, source, g_Posudek));
    EXPECT_TRUE(future.isFuture() && future.changed);
    EXPECT_EQ(future.IdKN, flat.id);
    EXPECT_EQ(future.CenyRekap.withShare(future.CenyRekap.ReprodukcniHodnota), 1'500'000);
    EXPECT_FALSE(future.as<DKartaJednotka>()->Prislusenstvi.Stani_vnitrni.used);
    EXPECT_FALSE(future.CenyRekap.Necenotvorna);
    EXPECT_EQ(future.CenyRekap.Podil_Vypocet, DKarta_Ceny::PlainShare);
}
