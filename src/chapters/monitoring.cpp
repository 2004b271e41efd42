#include "chapters/monitoring.h"

#include "cadastre/registers/territorytables.h"
#include "cadastre/territory/ruianmanager.h"
#include "foundation/geo/projections.h"
#include "valuation/open/loadedsheets.h"
#include "valuation/prices.h"

static constexpr IdText propertyTypes[] = {
    {0, ""},
    {11, "Rodinný dům bez nebytových prostor"},
    {12, "Rodinný dům s nebytovými prostory"},
    {21, "Byt"},
    {22, "Byt (spoluvlastnický podíl na budově)"},
    {31, "Nebytová jednotka – studio"},
    {32, "Nebytová jednotka – administrativní"},
    {33, "Nebytová jednotka – obchodní"},
    {34, "Nebytová jednotka  - skladová"},
    {35, "Nebytová jednotka - garáž"},
    {36, "Nebytová jednotka – jiná"},
    {41, "Rekreační chata"},
    {42, "Rekreační chalupa"},
    {43, "Rekreační domek"},
    {51, "Garáž"},
    {52, "Zahradní chata"},
    {53, "Jiná stavba - ostatní"},
    {61, "Pozemek pro rezidenční výstavbu"},
    {71, "Bytový dům bez nebytových prostor"},
    {72, "Bytový dům s nebytovými prostorami"},
    {81, "Skupina rodinných domů"},
    {82, "Skupina ostatních staveb"},
    {83, "Skupina bytových a nebytových jednotek"},
    {84, "Skupina pozemků pro výstavbu"},
    {91, "Polyfunkční objekt s byty"},
    {92, "Polyfunkční objekt bez bytů"},
    {111, "Hala – skladová"},
    {112, "Hala – hromadné garáže"},
    {113, "Hala – viceúčelová"},
    {114, "Hala - zemědělská"},
    {115, "Hala - výrobní"},
    {116, "Hala - jiná"},
    {121, "Areál - skladový"},
    {122, "Areál - víceúčelový"},
    {123, "Areál - zemědělský"},
    {124, "Areál - výrobní"},
    {125, "Areál - jiný"},
    {131, "Objekt služeb a občanské vybavenosti - restaurace"},
    {132, "Objekt služeb a občanské vybavenosti - prodejna"},
    {133, "Objekt služeb a občanské vybavenosti - supermarket"},
    {134, "Objekt služeb a občanské vybavenosti - hypermarket"},
    {135, "Objekt služeb a občanské vybavenosti – školství"},
    {136, "Objekt služeb a občanské vybavenosti – zdravotnictví"},
    {137, "Objekt služeb a občanské vybavenosti – kultura"},
    {138, "Objekt služeb a občanské vybavenosti – víceúčelový"},
    {139, "Objekt služeb a občanské vybavenosti - jiný"},
    {141, "Objekt pro společné stravování a rekreaci - hotel"},
    {142, "Objekt pro společné stravování a rekreaci – penzion"},
    {143, "Objekt pro společné stravování a rekreaci – horská chata"},
    {144, "Objekt pro společné stravování a rekreaci – ubytovna"},
    {151, "Pozemek pro výstavbu – komerční"},
    {152, "Pozemek pro výstavbu – průmysl"},
    {153, "Pozemek pro výstavbu – ostatní"},
    {161, "Pozemky ostatní  - zemědělské"},
    {162, "Pozemky ostatní – lesní"},
    {163, "Pozemky ostatní – vodní plochy"},
    {164, "Pozemky ostatní - ostatní"},
    {171, "Developerský projekt rodinných domů"},
    {172, "Developerský projekt pozemků pro výstavbu"},
    {173, "Developerský projekt – bytový dům"},
    {174, "Developerský projekt – polyfunkční dům"},
    {191, "Ostatní"},
};
const CodeTable MonitorPropertyTypes = propertyTypes;

// ---- the building that stands for the valuation

namespace {

struct Candidate {
    quint32 KU = 0; // 0 without a building
    CUZK_RUIAN_Stavba building;

    quint32 houseNumber() const { return building.CislaDomovni.empty() ? 0 : building.CislaDomovni.front(); }
    std::pair<bool, quint32> rank() const { return {houseNumber() != 0, building.ZPlocha}; }
};

} // namespace

// A building with a house number goes before those without, a larger one before a smaller one. The house of a unit
// counts only where no building is valued.
static Candidate findMainBuilding(const LoadedSheets &sheets)
{
    Candidate best, houseOfUnit;
    for (const auto &sheet : sheets.items) {
        const auto area = g_RuianManager.FindKU(sheet->KU_Kod);
        if (!area)
            continue;
        const auto consider = [&](const KN_StavbaBase &building) {
            if (!building.exists())
                return;
            const CUZK_RUIAN_Stavba *found = area->FindStavbaOnParcel(building.IdKN, 0);
            if (!found)
                return;
            Candidate other{area->KOD, *found};
            if (!best.KU || other.rank() > best.rank())
                best = std::move(other);
        };
        for (const KN_Stavba_Ex &building : sheet->Stavby)
            if (building.inSubject)
                consider(building);
        for (const KN_Parcela_Ex &parcel : sheet->Parcely)
            if (parcel.inSubject)
                consider(parcel.SOUCASTI_STAVBA);
        for (const KN_Jednotka &unit : sheet->Jednotky)
            if (unit.inSubject && !houseOfUnit.KU && !unit.Stavby.empty() && unit.Stavby.front().exists())
                if (const auto *house = area->FindStavbaOnParcel(unit.Stavby.front().IdKN, unit.CISLO_BUDOVY))
                    houseOfUnit = {area->KOD, house->atHouseNumber(unit.CISLO_BUDOVY)};
    }
    return best.KU ? best : houseOfUnit;
}

// As far as the registers lead; false when one of them lacks its code.
static bool fillPlace(PosudekCeny &ceny, quint32 KU)
{
    ceny.KatastrKod = KU;
    const KuRow *territory = KU_Table.find(KU);
    if (!territory)
        return false;
    ceny.ObecKod = territory->obec;
    const MunicipalityRow *municipality = OBEC_Table.find(territory->obec);
    const DistrictRow *district = municipality ? OKRES_Table.find(municipality->okres) : nullptr;
    if (!district)
        return false;
    ceny.OkresKod = QString(district->nuts);
    const RegionRow *region = KRAJ_Table.find(district->kraj);
    if (region)
        ceny.KrajKod = QString(region->nuts);
    return region;
}

static void fillAddress(PosudekCeny &ceny, const Candidate &main)
{
    ceny.CastObce = main.building.CastObce;
    ceny.Ulice = *main.building.Ulice;
    ceny.CisloDomovni = main.houseNumber();
    ceny.CisloOrientacni = main.building.CO;
    ceny.CisloOrientacniPismeno = *main.building.COP;
    geo::Point degrees;
    geo::g_MercatorToWgs84.forward(main.building.Pos, degrees);
    ceny.def_x = degrees.x;
    ceny.def_y = degrees.y;
}

// By the sheets, since the register may not be able to tell a valued house at present. One that can't be read may list it.
static bool isOnlyLandValued(const LoadedSheets &sheets)
{
    SubjectCounts valued;
    for (const auto &sheet : sheets.items)
        valued += sheets.CountSubjectItems(*sheet);
    return valued.area && !valued.buildings && !valued.units && !valued.parcelsWithBuilding
           && !valued.buildingRightsWithBuilding && sheets.areAllRead();
}

// Land has no address; a house that was valued before must not lend it its own.
static void describeLand(PosudekCeny &ceny, const LoadedSheets &sheets)
{
    fillAddress(ceny, {});
    ceny.def_x = ceny.def_y = 0;
    ceny.KrajKod = ceny.OkresKod = QString();
    ceny.ObecKod = 0;
    fillPlace(ceny, sheets.GetMainKU());
}

quint64 valuedLandArea(const LoadedSheets &sheets)
{
    quint64 area = 0;
    for (const auto &sheet : sheets.items)
        area += sheets.CountSubjectItems(*sheet).area;
    return area;
}

bool hasAnyPrice(const PosudekCeny &ceny)
{
    return ceny.ObvyklaCena || ceny.CenaModel || ceny.VecnaHodnota || ceny.PorovnavaciHodnota || ceny.VynosovaHodnota
           || ceny.PozemkyHodnota;
}

void FillIdentification(PosudekCeny &ceny, const LoadedSheets &sheets)
{
    const PosudekCeny before = ceny;
    if (isOnlyLandValued(sheets))
        describeLand(ceny, sheets);
    else if (const Candidate main = findMainBuilding(sheets); main.KU && fillPlace(ceny, main.KU))
        fillAddress(ceny, main);
    if (ceny.PozemkyVymera == 0)
        ceny.PozemkyVymera = valuedLandArea(sheets);
    ceny.changed |= !sameFields(ceny, before);
}

// ---- texts

template <class Row> static QString withNuts(const TerritoryTable<Row> &table, const QString &nuts)
{
    const auto row = std::ranges::find_if(table.rows(), [&](const Row &each) { return nuts == each.nuts; });
    return nuts.isEmpty() || row == table.rows().end() ? nuts : nuts + "  " + row->nazev;
}

template <class Row> static QString withCode(const TerritoryTable<Row> &table, quint32 code)
{
    return code ? QString("%1  %2").arg(code).arg(table.name(code)).trimmed() : QString();
}

MonitorPlace describePlace(const PosudekCeny &ceny)
{
    // A village without streets numbers its houses by its parts.
    QString address = ceny.Ulice.isEmpty() ? CASTOBCE_Table.name(ceny.CastObce) : *ceny.Ulice;
    if (ceny.CisloDomovni)
        address += (address.isEmpty() ? "č.p. " : " ") + QString::number(ceny.CisloDomovni);
    if (ceny.CisloOrientacni)
        address += '/' + QString::number(ceny.CisloOrientacni);
    return {withNuts(KRAJ_Table, ceny.KrajKod), withNuts(OKRES_Table, ceny.OkresKod),
            withCode(OBEC_Table, ceny.ObecKod), withCode(KU_Table, ceny.KatastrKod),
            (address + ceny.CisloOrientacniPismeno).trimmed()};
}
