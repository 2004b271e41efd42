// What kind of sale a price record is, which of its properties is the main one, and what a square metre cost.
#include "pricedata/pricerecord.h"

#include <QVarLengthArray>

#include <algorithm>

using Property = KN_CenovyUdaj_Nemovitost;

// ---- counting

static KN_CenovyUdaj::Deed kindOfDeed(const QString &type)
{
    constexpr QStringView purchase = u"Smlouva kupní";
    if (type == purchase)
        return KN_CenovyUdaj::Purchase;
    return type.contains(purchase) ? KN_CenovyUdaj::PurchaseAmongOthers : KN_CenovyUdaj::OtherDeed;
}

static quint32 countTerritories(const KN_CenovyUdaj &record)
{
    constexpr int most = 20;
    QVarLengthArray<quint32, most> codes;
    for (const Property &property : record.Nemovitosti)
        if (property.katuzeKod != 0 && codes.size() < most && !codes.contains(property.katuzeKod))
            codes.append(property.katuzeKod);
    return quint32(codes.size());
}

static void countProperties(KN_CenovyUdaj &record)
{
    record.PocetKU = countTerritories(record);
    record.PocetParcel = record.PocetStaveb = record.PocetJednotek = record.PocetPS = 0;
    record.VymeraCelkem = 0;
    record.JednotkyDleVyuziti = {};
    record.Box = {};
    bool allLandKnown = true; // a parcel that was divided or joined since the sale has no area any more
    for (const Property &property : record.Nemovitosti) {
        record.PocetParcel += property.typ == Property::Parcel;
        record.PocetStaveb += property.hasBuilding();
        record.PocetJednotek += property.typ == Property::Unit;
        record.PocetPS += property.typ == Property::BuildingRight;
        if (property.typ == Property::Parcel) {
            record.VymeraCelkem += property.VymeraParcely;
            allLandKnown &= property.VymeraParcely != 0;
        }
        if (property.typ == Property::Unit && property.vyuziti_kod < record.JednotkyDleVyuziti.size())
            ++record.JednotkyDleVyuziti[property.vyuziti_kod];
        extend(record.Box, property.Box);
    }
    if (!allLandKnown)
        record.VymeraCelkem = 0;
}

// The record must have such a property.
template <class Test> static Property &chooseMain(KN_CenovyUdaj &record, Test isMain)
{
    const auto found = std::ranges::find_if(record.Nemovitosti, isMain);
    record.HlavniNem = quint32(found - record.Nemovitosti.begin());
    return *found;
}

// ---- units

// The cadastre knows no floor areas of units. But a share of the common parts is usually the unit's floor area against
// that of the house, in an unknown unit of measure: it counts when just one such unit gives a believable flat.
static double EstimateUnitArea(const KN_CenovyUdaj &record, const Property &unit)
{
    constexpr quint64 lowestPrice = 100'000, mostFlatsOfHouse = 4;
    constexpr double smallest = 13, largest = 400;         // m²
    constexpr double cheapest = 20'000, dearest = 500'000; // Kč/m²
    const quint64 numerator = unit.podil_citatel, denominator = unit.podil_jmenovatel;

    if (!record.hasCertainPrice() || record.cena < lowestPrice || denominator == 0)
        return 0;
    if (numerator == 1) {
        const bool isPartOfHouse = denominator <= mostFlatsOfHouse && unit.ZpusobVyuzitiKod == BuildingUse::FamilyHouse;
        return isPartOfHouse ? double(unit.PodlahovaPlocha) / double(denominator) : 0;
    }
    if (double(numerator) <= smallest || denominator % 1000 == 0) // a reduced fraction, or one rounded to thousandths
        return 0;
    double estimate = 0;
    int believable = 0;
    for (const double divisor : {1, 10, 100, 1000, 10'000}) {
        const double area = double(numerator) / divisor, price = double(record.cena) / area;
        if (area >= smallest && area <= largest && price >= cheapest && price <= dearest) {
            estimate = area;
            ++believable;
        }
    }
    return believable == 1 ? estimate : 0;
}

namespace {

// The kinds of sale of one flat, or of one studio, by what is sold with it.
struct Dwelling {
    quint32 use;
    SaleKind alone, withGarage, withRoom, withBoth, withUnits;
};

using enum SaleKind;
constexpr Dwelling flat{UnitUse::Flat, Flat, FlatGarage, FlatRoom, FlatGarageRoom, FlatUnits};
constexpr Dwelling studio{UnitUse::Studio, Studio, StudioGarage, StudioRoom, StudioGarageRoom, StudioUnits};

} // namespace

static SaleKind kindByUnits(const KN_CenovyUdaj &record, const Dwelling &dwelling)
{
    using namespace UnitUse;
    const auto &units = record.JednotkyDleVyuziti;
    if (units[Workshop] || units[Unfinished] || units[UnitUse::Flats] || units[UnitUse::Rooms] || units[FlatsAndRooms])
        return dwelling.withUnits;
    if (units[Garage])
        return units[OtherRoom] ? dwelling.withBoth : dwelling.withGarage;
    return units[OtherRoom] ? dwelling.withRoom : dwelling.alone;
}

static void classifyDwelling(KN_CenovyUdaj &record, const Dwelling &dwelling)
{
    Property &unit = chooseMain(record, [&](const Property &property) { return property.isUnit(dwelling.use); });
    record.TypCU = kindByUnits(record, dwelling);
    if (record.TypCU == dwelling.withUnits)
        return;
    record.pricedArea = unit.PlochaJednotky = EstimateUnitArea(record, unit);

    for (const Property &building : record.Nemovitosti) {
        if (!building.hasBuilding() || building.isHouseOf(unit))
            continue;
        if (building.ZpusobVyuzitiKod != BuildingUse::Garage)
            record.TypCU = BuildingsAndUnits;
        else if (record.TypCU == dwelling.alone)
            record.TypCU = dwelling.withGarage;
    }
}

static void classifyUnits(KN_CenovyUdaj &record)
{
    const auto &units = record.JednotkyDleVyuziti;
    const quint32 flats = units[UnitUse::Flat], studios = units[UnitUse::Studio];
    if (flats > 1 || studios > 1) {
        record.TypCU = Flats;
    } else if (flats + studios == 1) {
        classifyDwelling(record, flats ? flat : studio);
    } else if (record.PocetStaveb == 0) {
        if (units[UnitUse::Garage] == record.PocetJednotek)
            record.TypCU = GarageUnits;
        else if (units[UnitUse::Workshop] + units[UnitUse::OtherRoom] == record.PocetJednotek)
            record.TypCU = Rooms;
        if (record.TypCU != Other)
            chooseMain(record, [](const Property &property) { return property.typ == Property::Unit; });
    }
}

// ---- buildings

static void classifyBuildings(KN_CenovyUdaj &record)
{
    quint32 houses = 0, garages = 0;
    double floorArea = 0;
    bool allMeasured = true, houseMeasured = false;
    for (const Property &building : record.Nemovitosti) {
        if (!building.hasBuilding())
            continue;
        houses += building.ZpusobVyuzitiKod == BuildingUse::FamilyHouse;
        garages += building.ZpusobVyuzitiKod == BuildingUse::Garage;
        floorArea += building.PodlahovaPlocha;
        allMeasured &= building.PodlahovaPlocha != 0;
        houseMeasured |= building.ZpusobVyuzitiKod == BuildingUse::FamilyHouse && building.PodlahovaPlocha != 0;
    }
    const bool isHouse = houses == 1 && record.PocetStaveb == garages + 1;
    record.TypCU = isHouse ? FamilyHouse : Buildings;
    chooseMain(record, [&](const Property &property) {
        return property.hasBuilding() && (!isHouse || property.ZpusobVyuzitiKod == BuildingUse::FamilyHouse);
    });
    // A house with an unmeasured garage still has a price; the garage alone gives none.
    if (isHouse ? houseMeasured : allMeasured)
        record.pricedArea = floorArea;
}

void KN_CenovyUdaj::Classify()
{
    for (Property &property : Nemovitosti) {
        property.PlochaJednotky = 0;
        if (property.typ == Property::Parcel && *property.popis == u"součástí je stavba")
            property.SoucastiStavba = true;
    }
    countProperties(*this);
    KupniSmlouva = kindOfDeed(listinaTyp);
    TypCU = Other;
    HlavniNem = 0;
    pricedArea = 0;

    if (PocetJednotek > 0) {
        classifyUnits(*this);
    } else if (PocetStaveb > 0) {
        classifyBuildings(*this);
    } else if (PocetParcel > 0 && PocetPS == 0) {
        TypCU = Land;
        pricedArea = double(VymeraCelkem);
    }
    JednotkovaCena = hasCertainPrice() && pricedArea != 0 ? double(cena) / pricedArea : 0;
}
