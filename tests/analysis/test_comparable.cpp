#include "analysis/analyses.h"
#include "analysis/fromsale.h"
#include "cadastre/registers/territorytables.h"
#include "pricedata/sales.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::StartsWith;

namespace {

constexpr quint32 townOfPrachatice = 550094;

TEST(Comparable, ThePriceThatWasNotEnteredIsWorkedOut)
{
    const struct {
        quint32 entered;
        double area, price, unitPrice;
    } cases[] = {
        {EnteredPrice::Total, 80, 1000, 12.5},
        {EnteredPrice::Total, 0, 1000, 0},
        {EnteredPrice::PerUnit, 80, 560, 7},
        {EnteredPrice::PerUnit, 0, 1000, 7},
    };
    for (const auto &c : cases) {
        AnalyzaItem item{.db = {.vyber_cena = c.entered, .vymera = c.area, .cena = 1000, .cena_m2 = 7}};
        item.ComputeAdjusted();
        EXPECT_EQ(std::pair(item.db.cena, item.db.cena_m2), std::pair(c.price, c.unitPrice));
    }
}

TEST(Comparable, SquareMetresAreNoNumberOfPieces)
{
    PorovnavaciDB place{.vymera = 12, .cena = 450'000};
    changeCategory(place, GetKategorie(category::ParkingPlace).value());
    EXPECT_EQ(place.vymera, 1);
    place.vymera = 3;
    changeCategory(place, GetKategorie(category::OutdoorParkingPlace).value());
    EXPECT_EQ(place.vymera, 3);
    changeCategory(place, GetKategorie(category::ParkingArea).value());
    EXPECT_EQ(std::pair(place.vymera, place.cena), std::pair(0.0, 450'000.0));
}

TEST(Comparable, ACoefficientCountsOnlyWithItsReason)
{
    AnalyzaItem item{.db = {.vymera = 10, .cena = 1000}};
    item.upr = {.K1 = 0.5, .K2 = 0.9, .K7 = 1.25, .K1_popis = "nabídka", .K3_popis = "stejná", .K7_popis = "100 %s"};
    item.ComputeAdjusted();
    EXPECT_EQ(item.upr.KC, 0.625);
    EXPECT_EQ(item.upr.cena_m2, 62.5);
}

TEST(Comparable, TheLocationTellsWhatIsKnown)
{
    PorovnavaciDB db{.obec_kod = 1, .KatuzeKod = starePrachatice, .POS_lat = 49.5, .POS_lon = 14};
    EXPECT_EQ(FormatLocation(db, true), "");
    db.obec_kod = townOfPrachatice;
    const QString place = "Jihočeský kraj\r\nPrachatice\r\nPrachatice\r\nKÚ: Staré Prachatice";
    EXPECT_EQ(FormatLocation(db, false), place);
    EXPECT_EQ(FormatLocation(db, true), place + "\r\nPOS: 49.5000000000000, 14.0000000000000");
    db.BOX_lb_lat = 49.4;
    EXPECT_THAT(FormatLocation(db, true).toStdString(), HasSubstr("\r\n~POS: "));

    db = {.obec_kod = townOfPrachatice, .CastObce = CASTOBCE_Table.codeOf("Prachatice II")};
    EXPECT_TRUE(FormatLocation(db, true).endsWith("\r\nPrachatice, Prachatice II"));
    db = {.obec_kod = OBEC_Table.codeOf("Abertamy"), .CastObce = CASTOBCE_Table.codeOf("Abertamy")};
    EXPECT_TRUE(FormatLocation(db, true).endsWith("\r\nAbertamy"));
}

Property parcelAt(double x, bool withOutline = true)
{
    Property property = parcel(2, 400);
    property.DEF_X = x;
    property.DEF_Y = 5000;
    if (withOutline)
        property.Poly = {{.outer = {{x - 10, 4990}, {x + 10, 4990}, {x + 10, 5010}, {x - 10, 4990}}}};
    return property;
}

AnalyzaItem soldAs(std::vector<Property> properties)
{
    AnalyzaItem item{.cu = {sale(std::move(properties))}};
    item.cu.Rizeni_id = 1;
    return item;
}

TEST(Comparable, ASaleLiesWhereItsNearOutlinesDo)
{
    const Whereabouts place = soldAs({parcelAt(1000), parcelAt(1300), parcelAt(700, false), parcelAt(2500)}).GetBox();
    EXPECT_EQ(place.box, (geo::Box{{990, 4990}, {1310, 5010}}));
    EXPECT_EQ(place.leftOut, 1);
    EXPECT_EQ(soldAs({parcelAt(700, false)}).GetBox().box, (geo::Box{{700, 5000}, {700, 5000}}));
    EXPECT_TRUE(soldAs({}).GetBox().box.isEmpty());
}

TEST(Comparable, AnAdvertLiesAroundItsPositionOrInItsArea)
{
    AnalyzaItem item{.db = {.POS_lon = 14, .vymera = 100, .pozemek = 300}};
    EXPECT_TRUE(item.GetBox().box.isEmpty());
    item.db.POS_lat = 49;
    geo::Box box = item.GetBox().box;
    EXPECT_NEAR(box.min.x, 1558472.87 - 20 * 1.5557, 0.01);
    EXPECT_NEAR(box.max.y, 6274861.39 + 20 * 1.5557, 0.01);

    item.db.BOX_lb_lat = 48, item.db.BOX_lb_lon = 13, item.db.BOX_rt_lat = 49, item.db.BOX_rt_lon = 14;
    box = item.GetBox().box;
    EXPECT_NEAR(box.min.x, 1447153.38, 0.01);
    EXPECT_NEAR(box.max.y, 6274861.39, 0.01);
}

TEST(Comparable, BoundsTakeThoseNearTheSubject)
{
    Analyzy analyses;
    const geo::Box subject = {{900, 4000}, {1100, 4590}}; // 400 below the parcels
    analyses.PP.items = {AnalyzaItem()};
    EXPECT_TRUE(analyses.PP.GetBoundsNear(subject, 1e9).box.isEmpty());
    analyses.PP.items = {AnalyzaItem(), soldAs({parcelAt(1000)}), soldAs({parcelAt(1410)}), soldAs({parcelAt(1411)})};
    const Whereabouts around = analyses.PP.GetBoundsNear(subject, 500);
    EXPECT_EQ(around.box, (geo::Box{{990, 4990}, {1420, 5010}}));
    EXPECT_EQ(around.leftOut, 1);
}

// ---- from recorded sales

PorovnavaciDB dataOf(const KN_CenovyUdaj &record)
{
    PorovnavaciDB db;
    fillFromSale(db, record);
    return db;
}

Property inHusova(Property property)
{
    property.katuzeKod = prachatice;
    property.cast_obce_kod = CASTOBCE_Table.codeOf("Prachatice II");
    property.Ulice = "Husova";
    property.CisloDomovni = 280;
    property.jednotka_cislo = 9;
    return property;
}

TEST(ComparableFromSale, TheCategoryFollowsTheUse)
{
    const std::pair<Property, quint32> cases[] = {
        {unit(UnitUse::Flat), 100},
        {unit(UnitUse::Studio), 100},
        {unit(UnitUse::Garage), 180},
        {unit(UnitUse::OtherRoom), 110},
        {building(BuildingUse::BlockOfFlats), 100},
        {building(8), 100},
        {building(BuildingUse::Garage), 180},
        {building(30), 110},
        {building(31), 0},
        {building(0), 0},
        {parcel(5), 5},
    };
    for (const auto &[property, code] : cases) {
        const PorovnavaciDB db = dataOf(sale({property}));
        EXPECT_EQ(db.kategorie_druh, code);
        EXPECT_EQ(*db.kategorie_txt, code ? GetKategorieText(code) : "");
    }
}

TEST(ComparableFromSale, AFlatAndAHouseAreDescribedByTheirMainProperty)
{
    KN_CenovyUdaj flat = sale({unit(UnitUse::Garage), inHusova(unit(UnitUse::Flat))});
    flat.Nemovitosti[1].PlochaJednotky = 72.5;
    PorovnavaciDB db = dataOf(flat);
    EXPECT_EQ(*db.zdroj, "CÚ - V-12/2024-306");
    EXPECT_EQ(*db.nazev, "Jednotka 280/9 byt + garáž");
    EXPECT_EQ(*db.lokalita, "Husova 280, Prachatice II");
    EXPECT_EQ(std::tuple(db.obec_kod, db.KatuzeKod, db.cena, db.vymera),
              std::tuple(townOfPrachatice, prachatice, 5'800'000, 72.5));
    EXPECT_EQ(*db.popis, flat.Nemovitosti[1].FormatDescription() + "\r\n" + flat.Nemovitosti[0].FormatDescription());

    Property house = inHusova(builtParcel(BuildingUse::FamilyHouse, 140));
    house.VymeraParcely = 200;
    db = dataOf(sale({parcel(5, 600), house}));
    EXPECT_EQ(*db.nazev, "Stavba Husova 280, Prachatice II, rodinný dům");
    EXPECT_EQ(std::pair(db.vymera, db.pozemek), std::pair(140.0, 800.0));
}

TEST(ComparableFromSale, ItsUnitPriceIsThatOfThePriceList)
{
    constexpr quint32 house = BuildingUse::FamilyHouse, garage = BuildingUse::Garage, arable = 2, garden = 5;
    const struct {
        std::vector<Property> properties;
        quint32 category;
        double area;
    } cases[] = {
        {{unit(UnitUse::Flat), unit(UnitUse::Garage)}, category::Residential, 72.5},
        {{builtParcel(house, 150, 1), builtParcel(garage, 30, 2)}, category::Residential, 180},
        {{builtParcel(house, 150, 1), builtParcel(garage, 0, 2)}, category::Residential, 150},
        {{builtParcel(house, 0, 1), builtParcel(garage, 20, 2)}, category::Residential, 0},
        {{building(2, 1000, 1), building(2, 3000, 2)}, category::NonResidential, 4000},
        {{building(2, 1000, 1), building(2, 0, 2)}, category::NonResidential, 0},
        {{builtParcel(garage, 30, 1), building(2, 970, 2)}, category::NonResidential, 1000},
        {{builtParcel(garage, 30, 1), building(2, 0, 2)}, category::None, 0},
        {{parcel(garden, 200), parcel(arable, 15'000), parcel(arable, 5000)}, arable, 20'200},
        {{parcel(garden, 200), parcel(arable, 200)}, category::None, 400},
        {{parcel(arable, 200), parcel(0)}, category::None, 0}, // one that the register no longer has
    };
    for (const auto &given : cases) {
        SCOPED_TRACE(&given - cases);
        const KN_CenovyUdaj record = sale(given.properties);
        AnalyzaItem item{.db = dataOf(record), .cu = {record}};
        item.cu.Rizeni_id = 1;
        item.ComputeAdjusted();
        EXPECT_EQ(item.db.kategorie_druh, given.category);
        EXPECT_EQ(item.db.vymera, given.area);
        EXPECT_EQ(item.db.cena_m2, record.JednotkovaCena);
        EXPECT_EQ(item.hasEstimatedArea(), given.area == 72.5);
        item.db.vymera_zadana = true;
        EXPECT_FALSE(item.hasEstimatedArea());
    }
}

TEST(ComparableFromSale, LandIsAllItsParcels)
{
    const PorovnavaciDB db = dataOf(sale({inHusova(parcel(2, 1000)), parcel(7, 500)}));
    EXPECT_EQ(*db.lokalita, "KÚ Prachatice, Prachatice");
    EXPECT_EQ(std::tuple(db.kategorie_druh, db.vymera, db.pozemek), std::tuple(2u, 1500, 0));
    EXPECT_THAT(db.popis->toStdString(), StartsWith("Prachatice Parcela "));
    EXPECT_EQ(db.popis->count("\r\n"), 1);
}

TEST(ComparableFromSale, WhatHasNoUnitPriceInCrownsGivesNoPrice)
{
    const PorovnavaciDB flats = dataOf(sale({unit(UnitUse::Flat), unit(UnitUse::Flat)}));
    EXPECT_TRUE(sameFields(flats, PorovnavaciDB{.zdroj = "CÚ - V-12/2024-306", .popis = *flats.popis}));
    EXPECT_THAT(flats.popis->toStdString(), StartsWith("Kupní cena: 5 800 000\r\nJednotka "));

    const PorovnavaciDB euros = dataOf(sale({parcel(2, 1000)}, 140'000, "EUR"));
    EXPECT_EQ(euros.cena, 0);
    EXPECT_THAT(euros.popis->toStdString(), StartsWith("Kupní cena: 140 000 EUR\r\n"));

    KN_CenovyUdaj halves = sale({parcel(2, 1000)}, 60'000);
    halves.DalsiCeny = {{70'000, "CZK"}};
    const PorovnavaciDB deeds = dataOf(halves);
    EXPECT_EQ(std::pair(deeds.cena, deeds.vymera), std::pair(0.0, 1000.0));
    EXPECT_THAT(deeds.popis->toStdString(), StartsWith("Kupní ceny z více listin: 60 000; 70 000\r\n"));
}

} // namespace
