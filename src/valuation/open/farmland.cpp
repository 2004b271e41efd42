#include "valuation/open/farmland.h"

#include "foundation/bpej.h"
#include "valuation/open/openvaluation.h"

bool isFarmland(const KN_ParcelaBase &parcel)
{
    constexpr quint32 arableLand = 2, grassland = 7;
    return parcel.DRUPOZ_KOD >= arableLand && parcel.DRUPOZ_KOD <= grassland;
}

std::vector<KN_Bpej> soilsOfWhole(const KN_ParcelaBase &parcel, std::vector<KN_Bpej> soils)
{
    quint32 rest = parcel.VYMERA_PARCELY;
    for (const KN_Bpej &soil : soils)
        rest -= std::min(rest, soil.BPEJ_VYMERA);
    if (rest)
        soils.push_back({.BPEJ_KOD = 0, .BPEJ_VYMERA = rest});
    return soils;
}

std::map<quint32, quint32> areasByClass(const KN_ParcelaBase &parcel, const std::vector<KN_Bpej> &soils)
{
    std::map<quint32, quint32> areas;
    for (const KN_Bpej &soil : soilsOfWhole(parcel, soils))
        if (soil.BPEJ_VYMERA)
            areas[GetBpejProtectionClass(soil.BPEJ_KOD)] += soil.BPEJ_VYMERA;
    return areas;
}

static std::map<ZPCena, quint32> sumAreas(const LoadedSheets &sheets, const ZemedelskePozemkyCeny &prices)
{
    std::map<ZPCena, quint32> areas;
    for (const auto &sheet : sheets.items) {
        if (sheet->source == SheetSource::Overview)
            continue;
        for (const KN_Parcela_Ex &parcel : sheet->Parcely)
            if (parcel.inSubject && isFarmland(parcel))
                for (const auto &[ZPF, area] : areasByClass(parcel, parcel.BONITY_BPEJ))
                    areas[prices.keyOf(sheet->KU_Kod, sheet->LV_Cislo, parcel.DRUPOZ_KOD, ZPF)] += area;
    }
    return areas;
}

void BuildZPozemkySummary(ZemedelskePozemkyCeny &prices, const LoadedSheets &sheets)
{
    std::map<ZPCena, quint32> areas = sumAreas(sheets, prices);
    for (ZPCena &row : prices.Ceny) {
        const auto area = areas.extract(row);
        row.vymera = area ? area.mapped() : 0;
    }
    for (const auto &[row, area] : areas)
        prices.Ceny.emplace_back(row).vymera = area;
    std::stable_sort(prices.Ceny.begin(), prices.Ceny.end());
}

bool updateFarmlandRows(PosudekData &valuation)
{
    ZemedelskePozemkyCeny &prices = *valuation.zemedelskeCeny;
    const std::size_t before = prices.Ceny.size();
    BuildZPozemkySummary(prices, *valuation.sheets);
    const bool hasGrown = prices.Ceny.size() != before;
    prices.changed |= hasGrown;
    return hasGrown;
}
