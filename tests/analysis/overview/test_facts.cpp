#include "analysis/overview/facts.h"
#include "cadastre/rightssummary.h"
#include "cadastre/territory/ruianmanager.h"
#include "support/ruian_world.h"
#include "support/valuation_fixture.h"

namespace {

using Type = OverviewType;

class Facts : public ValuationFixture {
protected:
    Facts() { sheet.KU_Kod = 612952; }
    ~Facts() override { g_RuianManager.ReleaseAll(); }

    template <class Property> Property &add(std::vector<Property> &list)
    {
        Property &property = list.emplace_back();
        property.IdKN = ++lastId;
        property.inSubject = true;
        return property;
    }

    LV_Item sheet{g_Posudek.sheets->list};
    quint64 lastId = 0;
};

TEST_F(Facts, TellEachKindOfPropertyWithItsRisks)
{
    using enum RuianMatch;
    const KN_StavbaBase house = {.IdKN = 100, .ZPVYBU_KOD = 7, .ruianMatch = PointOnly};
    add(sheet.PravaStavby).floodOfLand = 0;
    KN_PS &right = add(sheet.PravaStavby);
    right.SOUCASTI_STAVBA = house, right.PARCELY = {{.ruianMatch = Complete}, {.ruianMatch = Different}};
    KN_Jednotka &unit = add(sheet.Jednotky);
    unit.ZPVYJE_KOD = 1, unit.floodOfBuilding = 1, unit.floodOfLand = 4;
    unit.Stavby.emplace_back().ruianMatch = Complete;
    add(sheet.Stavby).floodOfBuilding = 3;
    add(sheet.ParcelyZE).floodOfLand = 4;
    KN_Parcela_Ex &built = add(sheet.Parcely);
    built.hasBuildingPart = true, built.SOUCASTI_STAVBA = house, built.ruianMatch = Complete, built.floodOfLand = 2;
    add(sheet.Parcely).STAVBA_NA_PARCELE = house;
    add(sheet.Parcely).buildingOfRight = true;
    add(sheet.Parcely).inSubject = false;

    const struct {
        Type type;
        const char *what, *use, *map, *flood;
    } expected[] = {
        {Type::ParcelWithBuilding, "pozemek, stavba", "rodinný dům", "pozemek: souhlasí, stavba: jen definiční bod",
         "pozemek: Q100, stavba: nelze zjistit"},
        {Type::Parcel, "pozemek, stojí na něm stavba", "rodinný dům",
         "pozemek: nelze zobrazit, stavba: jen definiční bod", "nelze zjistit"},
        {Type::Parcel, "pozemek, stavba z práva stavby", "", "nelze zobrazit", "nelze zjistit"},
        {Type::OldParcel, "pozemek, zjednodušená evidence", "", "nelze zobrazit", "nelze zjistit"},
        {Type::Building, "stavba", "", "stavba: nelze zobrazit", "Q20"},
        {Type::Unit, "jednotka", "byt", "stavba: souhlasí", "stavba: bez rizika, pozemek: Q5"},
        {Type::BuildingRight, "právo stavby", "", "", ""},
        {Type::RightWithBuilding, "právo stavby, stavba", "rodinný dům",
         "pozemek: LV a RUIAN se liší, stavba: jen definiční bod", "nelze zjistit"},
    };
    const std::vector<OverviewFacts> all = factsOfSubject(sheet);
    ASSERT_EQ(all.size(), std::size(expected));
    for (std::size_t row = 0; row < all.size(); ++row) {
        SCOPED_TRACE(expected[row].what);
        EXPECT_EQ(all[row].type, expected[row].type);
        EXPECT_EQ(wordsOf(all[row].typeMarks), expected[row].what);
        EXPECT_EQ(all[row].use, expected[row].use);
        EXPECT_EQ(wordsOf(all[row].map), expected[row].map);
        EXPECT_EQ(wordsOf(all[row].flood), expected[row].flood);
    }
}

TEST_F(Facts, NameThePlaceAndTheBestSoil)
{
    add(sheet.Parcely).BONITY_BPEJ = {{72911, 10}, {10100, 1}};
    add(sheet.Parcely);
    sheet.KU_Kod = 732630;
    const std::vector<OverviewFacts> all = factsOfSubject(sheet);
    EXPECT_EQ(QStringList({all[0].region, all[0].district, all[0].municipality, all[0].territory}).join('/'),
              "Jihočeský kraj/Prachatice/Prachatice/Prachatice");
    EXPECT_EQ(all[0].soilClass, 1u);
    EXPECT_EQ(all[1].soilClass, std::nullopt);

    sheet.KU_Kod = 1;
    EXPECT_EQ(factsOfSubject(sheet)[0].region, "");
}

TEST_F(Facts, GiveABuildingTheAreaOfAllItsRegisteredObjects)
{
    const RuianWorld world;
    CUZK_RUIAN_Manager_KU records = world.records(0);
    sheet.KU_Kod = RuianWorld::firstCode;
    records.stavby[0].IsKnId = records.stavby[1].IsKnId = add(sheet.Stavby).IdKN;
    records.stavby[0].ZPlocha = 80, records.stavby[1].ZPlocha = 95;
    EXPECT_EQ(factsOfSubject(sheet)[0].area, 0u);

    g_RuianManager.setup(place.path(), {});
    world.writeArea(place.path(), records);
    ASSERT_EQ(g_RuianManager.provideKU(sheet.KU_Kod, ForValuation), RuianLoaded);
    EXPECT_EQ(factsOfSubject(sheet)[0].area, 175u);
    EXPECT_EQ(factsOfSubject(sheet)[0].landArea(), 0u);
}

TEST_F(Facts, CountWhatBurdensAProperty)
{
    add(sheet.Parcely).PLOMBA_PARCELY = "P";
    add(sheet.Parcely);
    const auto burden = [this](quint32 type, quint32 creditor = 0) -> KN_JPV & {
        KN_JPV &relation = sheet.CastC.emplace_back();
        relation.TYP_PRAVNIHO_VZTAHU = type;
        relation.concernsOwners = true;
        relation.Opravneni.Osoby.emplace_back().ico = creditor;
        relation.Povinni.Parcely = {{.IdKN = 1}, {.IdKN = 1}};
        return relation;
    };
    constexpr quint32 pledge = 32, executorsPledge = 163, distraint = 145, easement = 20;
    burden(pledge, Banky_Seznam.front().ico), burden(pledge, Banky_Seznam.back().ico), burden(pledge, 123);
    burden(executorsPledge), burden(distraint), burden(easement);
    burden(easement).concernsOwners = false;

    const std::vector<OverviewFacts> all = factsOfSubject(sheet);
    EXPECT_EQ(wordsOf(all[0].restrictions), "plomba, zástavní právo banky, zástavní právo jiného věřitele, exekuce, "
                                            "insolvence apod., ostatní omezení");
    EXPECT_EQ(all[0].restrictionCount, 6u);
    EXPECT_EQ(wordsOf(all[1].restrictions), "");

    sheet.source = SheetSource::Overview;
    EXPECT_EQ(wordsOf(factsOfSubject(sheet)[1].restrictions), "nejsou známa");
}

} // namespace
