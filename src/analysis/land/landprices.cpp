#include "analysis/land/landprices.h"

#include "foundation/bpej.h"
#include "valuation/open/farmland.h"
#include "valuation/open/openvaluation.h"

static bool isListed(const ZPCena &row, ZemedelskePozemkyCeny::Grouping grouping, const LandFilter &filter)
{
    const bool passes = row.KATUZE_KOD && filter.takesTerritory(row.KATUZE_KOD) && filter.takesKind(row.DRUPOZ_KOD);
    switch (grouping) {
    case ZemedelskePozemkyCeny::WholeValuation: return !row.KATUZE_KOD;
    case ZemedelskePozemkyCeny::ByTerritory: return passes && !row.CISLO_TEL;
    case ZemedelskePozemkyCeny::BySheet: return passes && row.CISLO_TEL;
    }
    return true;
}

static double tablePrice(const PosudekData &valuation, quint32 KU, quint32 LV, quint32 druh, quint32 ZPF)
{
    return valuation.zemedelskeCeny.GetCena(KU, LV, druh, ZPF, valuation.marketEvaluation).value_or(0);
}

std::vector<FarmlandPrice> listFarmlandPrices(const PosudekData &valuation, const LandFilter &filter)
{
    std::vector<FarmlandPrice> rows;
    for (const ZPCena &row : valuation.zemedelskeCeny.Ceny)
        if (isListed(row, valuation.zemedelskeCeny.Metodika, filter))
            rows.push_back({row, valuation.marketEvaluation.chosenPrice(row.DRUPOZ_KOD).value_or(0),
                            tablePrice(valuation, row.KATUZE_KOD, row.CISLO_TEL, row.DRUPOZ_KOD, row.ZPF)});
    return rows;
}

void setCoefficient(ZemedelskePozemkyCeny &prices, const ZPCena &row)
{
    for (ZPCena &stored : prices.Ceny)
        if (!(stored < row) && !(row < stored)) {
            stored.koeficient = row.koeficient;
            prices.changed = true;
        }
}

double soilPrice(const PosudekData &valuation, const ValuedParcel &parcel, const KN_Bpej &soil)
{
    return tablePrice(valuation, parcel.key.territory, parcel.key.sheet, parcel.druh,
                      GetBpejProtectionClass(soil.BPEJ_KOD));
}

std::optional<double> costPrice(const ZemedelskePozemkyCeny &prices, quint32 druh)
{
    const auto row = std::ranges::find(prices.CenyNakl, druh, &ZPCenaNakl::DRUPOZ_KOD);
    return row == prices.CenyNakl.end() ? std::nullopt : std::optional(row->cena_m2);
}

void setCostPrice(ZemedelskePozemkyCeny &prices, quint32 druh, double cena_m2)
{
    if (const auto row = std::ranges::find(prices.CenyNakl, druh, &ZPCenaNakl::DRUPOZ_KOD);
        row != prices.CenyNakl.end())
        row->cena_m2 = cena_m2;
    else
        prices.CenyNakl.push_back({druh, cena_m2});
    prices.changed = true;
}
