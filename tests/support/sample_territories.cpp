#include "support/sample_territories.h"

#include "cadastre/territory/ruianmanager.h"
#include "support/ruian_world.h"
#include "valuation/open/loadedsheets.h"

namespace {

constexpr int columns = 24, rows = 24;
constexpr geo::Point origin{1'735'000, 6'342'000}, plot{40, 60};
constexpr double streetWidth = 14, blockDepth = 2 * plot.y + streetWidth;
constexpr geo::Point extent{columns * plot.x, rows / 2 * blockDepth};

geo::Polygon rectangle(const geo::Point &corner, const geo::Point &size)
{
    const auto [x, y] = corner;
    return {{corner, {x + size.x, y}, {x + size.x, y + size.y}, {x, y + size.y}, corner}, {}};
}

class Territory {
public:
    Territory(quint32 code, int number)
        : corner{origin.x + number * extent.x, origin.y}
    {
        all.KOD = all.ku.KOD = code;
        all.ku.Poly = {rectangle(corner, extent)};
    }

    void addNamedBy(const LV_Item &sheet)
    {
        for (const KN_Parcela_Ex &parcel : sheet.Parcely)
            add(parcel, parcel.hasBuildingPart ? parcel.SOUCASTI_STAVBA : parcel.STAVBA_NA_PARCELE);
        for (const KN_Stavba_Ex &building : sheet.Stavby)
            addLand(building.ParcelyStavby, building);
        for (const KN_Jednotka &unit : sheet.Jednotky)
            addLand(unit.Parcely, unit.Stavby.at(0));
        for (const KN_PS &right : sheet.PravaStavby)
            addLand(right.PARCELY, right.SOUCASTI_STAVBA);
        for (const auto *part : {&sheet.CastB1, &sheet.CastC})
            for (const KN_JPV &relation : *part)
                for (const KN_JPV_Strana *side : {&relation.Opravneni, &relation.Povinni})
                    addLand(side->Parcely, {});
    }

    // Plots with the stem numbers from 7001 on, four to each, every third with a house; streets from 9001 on.
    const CUZK_RUIAN_Manager_KU &filled()
    {
        for (quint32 n = 0; all.parcely.size() < columns * rows; ++n) {
            const bool isBuilt = n % 3 == 0;
            const quint64 id = all.KOD * 10'000ull + n;
            add({.IdKN = id,
                 .druh_cis = 2,
                 .par_cis = 7001 + n / 4,
                 .podd_cis = 4 - n % 4,
                 .DRUPOZ_KOD = isBuilt ? 13u : 5u},
                {.IdKN = isBuilt ? id : 0,
                 .TYPBUD_KOD = 1,
                 .CISLO_DOMOVNI = QString::number(701 + n / 3),
                 .ZPVYBU_KOD = 7});
        }
        for (quint32 n = 0; n < rows / 2; ++n)
            place({.IdKN = all.KOD * 10'000ull + 9000 + n,
                   .druh_cis = 2,
                   .par_cis = 9001 + n,
                   .DRUPOZ_KOD = 14,
                   .ZPVYPA_KOD = 17},
                  {corner.x, corner.y + n * blockDepth + plot.y}, {extent.x, streetWidth});
        return all;
    }

private:
    template <class Parcels> void addLand(const Parcels &parcels, const KN_StavbaBase &building)
    {
        for (const KN_ParcelaBase &parcel : parcels)
            add(parcel, &parcel == &parcels.front() ? building : KN_StavbaBase());
    }

    void add(const KN_ParcelaBase &named, const KN_StavbaBase &building)
    {
        const bool isElsewhere = named.KATUZE_KOD && named.KATUZE_KOD != all.KOD;
        if (isElsewhere || std::ranges::count(all.parcely, named.IdKN, &CUZK_RUIAN_Parcela::Id) > 0)
            return;
        constexpr int middle = rows / 2 * columns + columns / 2;
        const int index = (middle + int(all.parcely.size())) % (columns * rows), row = index / columns;
        const double y = row / 2 * blockDepth + row % 2 * (plot.y + streetWidth);
        CUZK_RUIAN_Parcela &parcel = place(named, {corner.x + index % columns * plot.x, corner.y + y}, plot);
        if (building.exists())
            build(building, parcel);
    }

    CUZK_RUIAN_Parcela &place(const KN_ParcelaBase &named, const geo::Point &at, const geo::Point &size)
    {
        constexpr double groundSquare = 1.5557 * 1.5557;
        return all.parcely.emplace_back(CUZK_RUIAN_Parcela{
            .Id = named.IdKN,
            .KU = all.KOD,
            .DRUHC = named.druh_cis,
            .CIS = named.par_cis,
            .PODC = named.podd_cis,
            .DRUPOZ = named.DRUPOZ_KOD,
            .ZPVYPA = named.ZPVYPA_KOD,
            .VYM = named.VYMERA_PARCELY ? named.VYMERA_PARCELY : quint32(size.x * size.y / groundSquare),
            .Pos = {at.x + size.x / 2, at.y + size.y / 2},
            .Poly = rectangle(at, size)});
    }

    void build(const KN_StavbaBase &named, CUZK_RUIAN_Parcela &parcel)
    {
        CUZK_RUIAN_Stavba &building = all.stavby.emplace_back();
        building.Id = parcel.B_KO = all.KOD * 1000ull + all.stavby.size();
        building.IsKnId = parcel.B_KN = named.IdKN;
        building.IdParc = parcel.Id;
        building.Typ = named.TYPBUD_KOD;
        building.Vyuziti = named.ZPVYBU_KOD;
        building.CastObce = named.CAOBCE_KOD;
        if (const quint32 number = named.CISLO_DOMOVNI->toUInt())
            building.CislaDomovni = {number};
        building.Pos = parcel.Pos;
        building.Poly = {rectangle({parcel.Pos.x - 10, parcel.Pos.y - 12}, {20, 24})};
        parcel.B_MU = 1;
    }

    const geo::Point corner;
    CUZK_RUIAN_Manager_KU all;
};

} // namespace

void SampleTerritories::write(const QString &folder)
{
    const RuianWorld writer;
    std::vector<CUZK_RUIAN_KU> outlines;
    const auto finish = [&](Territory &territory) {
        const CUZK_RUIAN_Manager_KU &records = territory.filled();
        writer.writeArea(folder, records);
        outlines.push_back(records.ku);
    };
    for (const char *name : {"house_with_garden", "block_of_flats", "farm", "building_right", "burdened_house"}) {
        LoadedSheets sheets;
        PosudekLVitem entry;
        entry.LV_FNAME = QString(name) + ".xml";
        if (QString error; !sheets.load(entry, SAMPLES_DIR, error))
            throw std::runtime_error(error.toStdString());
        Territory territory(sheets.items.at(0)->KU_Kod, int(outlines.size()));
        territory.addNamedBy(*sheets.items.at(0));
        finish(territory);
    }
    Territory last(withoutSheet, int(outlines.size()));
    finish(last);
    writer.writeIndex(folder, outlines);
}

SampleTerritories::SampleTerritories()
{
    write(cache.path());
    g_RuianManager.ReleaseAll();
    g_RuianManager.setup(cache.path(), {});
    g_RuianManager.start();
    g_RuianManager.waitForAreas(std::atomic<int>(0));
}

SampleTerritories::~SampleTerritories()
{
    g_RuianManager.StopThread();
    g_RuianManager.ReleaseAll();
    g_RuianManager.setup({}, {});
}
