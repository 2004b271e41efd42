#include "cadastre/registers/territorytables.h"
#include "cadastre/territory/ruianmanager.h"
#include "chapters/monitoring.h"
#include "foundation/geo/projections.h"
#include "support/ruian_world.h"
#include "valuation/open/loadedsheets.h"
#include "valuation/prices.h"

#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

// The register knows the buildings 1 to 5 of the cadastre.
class Monitoring : public testing::Test {
protected:
    Monitoring()
    {
        const std::pair<quint32, quint32> numbersAndAreas[] = {{0, 900}, {11, 100}, {12, 200}, {13, 200}, {14, 500}};
        records.stavby.resize(std::size(numbersAndAreas));
        quint64 id = 0;
        for (const auto &[number, area] : numbersAndAreas) {
            CUZK_RUIAN_Stavba &building = records.stavby[id++];
            building.IsKnId = id;
            building.CislaDomovni = number ? std::vector{number} : std::vector<quint32>();
            building.ZPlocha = area;
            building.AMKod = building.UlKod = 1;
            building.Ulice = QString("Ulice%1").arg(id);
            building.CO = 5;
            building.COP = "a";
            geo::g_MercatorToWgs84.inverse(geo::Point{14.5, 50.25}, building.Pos);
        }
        records.stavby.back().CislaDomovni.push_back(16); // of another entrance
        loadRegister();
        sheet.KU_Kod = RuianWorld::firstCode;
    }
    ~Monitoring() override { g_RuianManager.ReleaseAll(); }

    void loadRegister()
    {
        g_RuianManager.ReleaseAll();
        RuianWorld().writeArea(place.path(), records);
        g_RuianManager.setup(place.path(), {});
        EXPECT_EQ(g_RuianManager.provideKU(RuianWorld::firstCode, ForValuation), RuianLoaded);
    }
    void addBuilding(quint64 id, bool valued = true)
    {
        sheet.Stavby.emplace_back().IdKN = id;
        sheet.Stavby.back().inSubject = valued;
    }
    void addParcel(quint64 building, quint32 area)
    {
        KN_Parcela_Ex &parcel = sheet.Parcely.emplace_back();
        parcel.inSubject = true;
        parcel.SOUCASTI_STAVBA.IdKN = building;
        parcel.VYMERA_PARCELY = area;
    }
    QString address()
    {
        FillIdentification(ceny, sheets);
        return describePlace(ceny).address;
    }

    QTemporaryDir place;
    CUZK_RUIAN_Manager_KU records = RuianWorld().records(0);
    LoadedSheets sheets;
    LV_Item &sheet = *sheets.items.emplace_back(std::make_unique<LV_Item>(sheets.list));
    PosudekCeny ceny;
};

} // namespace

TEST_F(Monitoring, TheLargestBuildingWithANumberGivesTheAddress)
{
    addBuilding(5, false);
    EXPECT_EQ(address(), "");
    EXPECT_FALSE(ceny.changed);

    KN_Jednotka &unit = sheet.Jednotky.emplace_back();
    unit.inSubject = true;
    unit.Stavby.emplace_back().IdKN = 5;
    EXPECT_EQ(address(), "Ulice5 14/5a");
    unit.CISLO_BUDOVY = 16;
    EXPECT_EQ(address(), "Ulice5 16");
    addBuilding(1);
    EXPECT_EQ(address(), "Ulice1/5a");
    addBuilding(2);
    EXPECT_EQ(address(), "Ulice2 11/5a");
    addParcel(3, 0);
    addParcel(4, 0);
    EXPECT_EQ(address(), "Ulice3 12/5a");

    EXPECT_TRUE(ceny.changed);
    EXPECT_NEAR(ceny.def_x, 14.5, 1e-6);
    EXPECT_NEAR(ceny.def_y, 50.25, 1e-6);
    const MonitorPlace texts = describePlace(ceny);
    EXPECT_EQ(texts.region, "CZ041  Karlovarský kraj");
    EXPECT_EQ(texts.district, "CZ0412  Karlovy Vary");
    EXPECT_EQ(texts.municipality, "554979  Abertamy");
    EXPECT_EQ(texts.territory, "600016  Abertamy");
}

TEST_F(Monitoring, AHouseOutsideStreetsIsNamedByThePartOfItsMunicipality)
{
    constexpr quint32 unknownPart = 1;
    addBuilding(2);
    CUZK_RUIAN_Stavba &building = records.stavby[1];
    building.Ulice = "";
    building.CO = 0;
    building.COP = "";
    for (const auto &[part, expected] :
         {std::pair(CASTOBCE_Table.rows().front().kod, CASTOBCE_Table.rows().front().nazev + QString(" 11")),
          {unknownPart, "č.p. 11"}}) {
        building.CastObce = part;
        loadRegister();
        EXPECT_EQ(address(), expected);
    }
}

TEST_F(Monitoring, WithoutTheRegisterOnlyAMissingAreaOfLandIsFilled)
{
    g_RuianManager.ReleaseAll();
    addParcel(2, 300);
    addParcel(0, 1200);
    addParcel(0, 77);
    sheet.Parcely.back().inSubject = false;
    KN_Parcela_PZE &old = sheet.ParcelyZE.emplace_back();
    old.inSubject = true;
    old.VYMERA_PARCELY = 40;
    ceny.Ulice = "Stará";
    EXPECT_EQ(address(), "Stará");
    EXPECT_EQ(ceny.PozemkyVymera, 1540u);

    ceny.PozemkyVymera = 900;
    FillIdentification(ceny, sheets);
    EXPECT_EQ(ceny.PozemkyVymera, 900u);
}

TEST_F(Monitoring, LandAloneHasNoAddressOfTheHouseThatWasThereBefore)
{
    addBuilding(2);
    addParcel(0, 1200);
    EXPECT_EQ(address(), "Ulice2 11/5a");
    g_RuianManager.ReleaseAll();
    EXPECT_EQ(address(), "Ulice2 11/5a") << "still valued, though the register can't tell it";

    sheet.Stavby.back().inSubject = false;
    PosudekLVitem &other = sheets.list.LV.emplace_back();
    EXPECT_EQ(address(), "Ulice2 11/5a") << "a sheet that can't be read may list it";
    other.loaded = true;
    ceny.KatastrKod = ceny.ObecKod = 0;
    EXPECT_EQ(address(), "");
    EXPECT_TRUE(ceny.def_x == 0 && ceny.def_y == 0 && ceny.CisloDomovni == 0);
    EXPECT_EQ(describePlace(ceny).region, "CZ041  Karlovarský kraj");
    EXPECT_EQ(describePlace(ceny).territory, "600016  Abertamy");
}
