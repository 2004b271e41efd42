#include "analysis/fromsale.h"

#include "cadastre/codelists.h"
#include "cadastre/registers/territorytables.h"

#include <map>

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
        setCategory(db, GetKategorie(code).value_or(Kategorie{code}));
}

static void setTerritory(PorovnavaciDB &db, quint32 KU)
{
    db.KatuzeKod = KU;
    if (const KuRow *territory = KU_Table.find(KU))
        db.obec_kod = territory->obec;
}

static QString toldPrice(const KN_CenovyUdaj &sale)
{
    return (sale.DalsiCeny.empty() ? "Kupní cena: " : "Kupní ceny z více listin: ") + sale.priceText();
}

// A price in another currency, or those of several deeds, are only told, for the appraiser to convert or to add up.
static void setPriceAndDescription(PorovnavaciDB &db, const KN_CenovyUdaj &sale, QStringList lines)
{
    db.vymera = sale.pricedArea;
    if (sale.hasCertainPrice())
        db.cena = double(sale.cena);
    else
        lines.prepend(toldPrice(sale));
    db.popis = lines.join("\r\n");
}

// " + garáž" for each further unit and building that the price pays for, too.
static QString alsoSold(const KN_CenovyUdaj &sale, const Property &main)
{
    QString names;
    const auto add = [&names](const QString &use, const char *unknown) {
        names += " + " + (use.isEmpty() ? unknown : use);
    };
    for (const Property &property : sale.Nemovitosti) {
        if (&property == &main || property.isHouseOf(main))
            continue;
        if (property.typ == Property::Unit)
            add(ZPVYJE_Table.name(property.vyuziti_kod), "jednotka");
        else if (property.hasBuilding())
            add(ZPVYBU_Table.name(property.ZpusobVyuzitiKod), "stavba");
    }
    return names;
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
               + ZPVYJE_Table.name(unit.vyuziti_kod) + alsoSold(sale, unit);
    fillFromMain(db, sale, unit);
}

// The category or kind that more was sold of than of any other. None when two are equal or an area isn't known.
static quint32 prevailing(const KN_CenovyUdaj &sale, const std::map<quint32, quint64> &areas)
{
    const auto area = &std::pair<const quint32, quint64>::second;
    const auto largest = std::ranges::max_element(areas, {}, area);
    const bool prevails = sale.pricedArea != 0 && std::ranges::count(areas, largest->second, area) == 1;
    return prevails || areas.size() == 1 ? largest->first : quint32(category::None);
}

static quint32 prevailingCategory(const KN_CenovyUdaj &sale)
{
    std::map<quint32, quint64> areas;
    for (const Property &building : sale.Nemovitosti)
        if (building.hasBuilding())
            areas[categoryOfBuilding(building.ZpusobVyuzitiKod)] += building.PodlahovaPlocha;
    return prevailing(sale, areas);
}

static quint32 prevailingKind(const KN_CenovyUdaj &sale)
{
    std::map<quint32, quint64> areas;
    for (const Property &parcel : sale.Nemovitosti)
        areas[parcel.DruhPozemkuKod] += parcel.VymeraParcely;
    return prevailing(sale, areas);
}

static void FillFromBuilding(PorovnavaciDB &db, const KN_CenovyUdaj &sale, const Property &building)
{
    const bool isHouse = sale.TypCU == SaleKind::FamilyHouse; // whatever its garages measure
    setCategory(db, isHouse ? quint32(category::Residential) : prevailingCategory(sale));
    db.nazev = "Stavba " + building.FormatAddress() + ", " + ZPVYBU_Table.name(building.ZpusobVyuzitiKod)
               + alsoSold(sale, building);
    fillFromMain(db, sale, building);
}

static void FillFromLand(PorovnavaciDB &db, const KN_CenovyUdaj &sale)
{
    setCategory(db, prevailingKind(sale));
    db.nazev = "Pozemky";
    setTerritory(db, sale.KU);
    if (const KuRow *territory = KU_Table.find(sale.KU))
        db.lokalita = QString("KÚ %1, %2").arg(territory->nazev, OBEC_Table.name(territory->obec));

    QStringList lines;
    for (const Property &parcel : sale.Nemovitosti)
        lines += KU_Table.name(parcel.katuzeKod) + ' ' + parcel.FormatDescription();
    setPriceAndDescription(db, sale, lines);
}

// Several flats, or a flat with other buildings: what the price pays for is told, for the appraiser to divide.
static void describeMixedSale(PorovnavaciDB &db, const KN_CenovyUdaj &sale)
{
    QStringList lines = {toldPrice(sale)};
    for (const Property &property : sale.Nemovitosti)
        lines += property.FormatDescription();
    db.popis = lines.join("\r\n");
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
    else
        describeMixedSale(db, sale);
}
