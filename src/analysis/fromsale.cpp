#include "analysis/fromsale.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"

using Property = KN_CenovyUdaj_Nemovitost;

static quint32 categoryOfUnit(quint32 use)
{
    using namespace UnitUse;
    switch (use) {
    case Flat:
    case Studio:
    case Flats:
    case FlatsAndRooms: return category::Residential;
    case Workshop:
    case OtherRoom:
    case Unfinished:
    case Rooms: return category::NonResidential;
    case Garage: return category::ParkingArea;
    default: return category::None;
    }
}

static quint32 categoryOfBuilding(quint32 use)
{
    constexpr quint32 holidayHome = 8, lastUse = 30;
    switch (use) {
    case BuildingUse::BlockOfFlats:
    case BuildingUse::FamilyHouse:
    case holidayHome: return category::Residential;
    case BuildingUse::Garage: return category::ParkingArea;
    default: return use != 0 && use <= lastUse ? category::NonResidential : category::None;
    }
}

static void setCategory(PorovnavaciDB &db, quint32 code)
{
    if (code != category::None)
        setKategorie(db, GetKategorie(code).value_or(Kategorie{code}));
}

static void setTerritory(PorovnavaciDB &db, quint32 KU)
{
    db.KatuzeKod = KU;
    if (const KuRow *territory = KU_Table.find(KU))
        db.obec_kod = territory->obec;
}

// A price in another currency is only told, for the appraiser to convert.
static void setPriceAndDescription(PorovnavaciDB &db, const KN_CenovyUdaj &sale, QStringList lines)
{
    if (sale.isInCrowns())
        db.cena = double(sale.cena);
    else
        lines.prepend("Kupní cena: " + sale.priceText());
    db.popis = lines.join("\r\n");
}

// What units and buildings have in common.
static void fillFromMain(PorovnavaciDB &db, const KN_CenovyUdaj &sale, const Property &main)
{
    db.lokalita = main.FormatAddress();
    setTerritory(db, main.katuzeKod);
    db.CastObce = main.cast_obce_kod;
    db.pozemek = double(sale.VymeraCelkem);

    QStringList lines = {main.FormatDescription()};
    for (const Property &property : sale.Nemovitosti)
        if (&property != &main)
            lines += property.FormatDescription();
    setPriceAndDescription(db, sale, lines);
}

static void FillFromUnit(PorovnavaciDB &db, const KN_CenovyUdaj &sale, const Property &unit)
{
    setCategory(db, categoryOfUnit(unit.vyuziti_kod));
    db.nazev = QString("Jednotka %1/%2 ").arg(unit.CisloDomovni).arg(unit.jednotka_cislo)
               + ZPVYJE_Table.name(unit.vyuziti_kod);
    db.vymera = unit.PlochaJednotky;
    fillFromMain(db, sale, unit);
}

static void FillFromBuilding(PorovnavaciDB &db, const KN_CenovyUdaj &sale, const Property &building)
{
    setCategory(db, categoryOfBuilding(building.ZpusobVyuzitiKod));
    db.nazev = "Stavba " + building.FormatAddress() + ", " + ZPVYBU_Table.name(building.ZpusobVyuzitiKod);
    db.vymera = building.PodlahovaPlocha;
    fillFromMain(db, sale, building);
}

static void FillFromLand(PorovnavaciDB &db, const KN_CenovyUdaj &sale)
{
    setCategory(db, sale.Nemovitosti.front().DruhPozemkuKod);
    db.nazev = "Pozemky";
    setTerritory(db, sale.KU);
    if (const KuRow *territory = KU_Table.find(sale.KU))
        db.lokalita = QString("KÚ %1, %2").arg(territory->nazev, OBEC_Table.name(territory->obec));
    db.vymera = double(sale.VymeraCelkem);

    QStringList lines;
    for (const Property &parcel : sale.Nemovitosti)
        lines += KU_Table.name(parcel.katuzeKod) + ' ' + parcel.FormatDescription();
    setPriceAndDescription(db, sale, lines);
}

void fillFromSale(PorovnavaciDB &db, const KN_CenovyUdaj &sale)
{
    db.zdroj = "CÚ - " + *sale.Rizeni_V;
    const Property *main = sale.mainProperty();
    if (!main)
        return;
    if (isSaleOfUnit(sale.TypCU))
        FillFromUnit(db, sale, *main);
    else if (sale.TypCU == SaleKind::Buildings || sale.TypCU == SaleKind::FamilyHouse)
        FillFromBuilding(db, sale, *main);
    else if (sale.TypCU == SaleKind::Land)
        FillFromLand(db, sale);
}
