#include "analysis/land/landprices.h"

#include "datacard/card.h"
#include "datacard/store/cardlists.h"
#include "foundation/bpej.h"
#include "valuation/comparables.h"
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
    return valuation.zemedelskeCeny->GetCena(KU, LV, druh, ZPF, *valuation.marketEvaluation).value_or(0);
}

std::vector<FarmlandPrice> listFarmlandPrices(const PosudekData &valuation, const LandFilter &filter)
{
    std::vector<FarmlandPrice> rows;
    for (const ZPCena &row : valuation.zemedelskeCeny->Ceny)
        if (isListed(row, valuation.zemedelskeCeny->Metodika, filter))
            rows.push_back({row, valuation.marketEvaluation->chosenPrice(row.DRUPOZ_KOD).value_or(0),
                            tablePrice(valuation, row.KATUZE_KOD, row.CISLO_TEL, row.DRUPOZ_KOD, row.ZPF)});
    return rows;
}

// Each parcel once, whichever state uses the table.
static std::map<ZPCena, quint32> areasPricedByTable(const PosudekData &valuation, const CardLists &cards)
{
    std::map<ZPCena, quint32> areas;
    valuation.sheets->ForEachSubjectItem([&](const LV_Item &sheet, PropertyKind, const auto &property) {
        for (const bool future : {false, true}) {
            DKartaBase *found = cards.FindCard({sheet.KU_Kod, property.IdKN, future}, *valuation.metodika);
            auto *card = found ? found->as<DKartaParcela>() : nullptr;
            if (!card || card->PorovnavaciP.Ceny_Lock != DKarta_PorovnavaciP::AgriculturalPrices
                || !card->CenyRekap.UsesPorovnavaci(card->DK_Typ))
                continue;
            for (const DKarta_PorovnavaciP_Item *part : card->PorovnavaciP.allParts())
                areas[valuation.zemedelskeCeny->keyOf(sheet.KU_Kod, sheet.LV_Cislo, part->druh, part->ZPF)] +=
                    part->vymera;
            break;
        }
    });
    return areas;
}

std::vector<FarmlandPrice> usedFarmlandPrices(const PosudekData &valuation, const CardLists &cards)
{
    std::map<ZPCena, quint32> areas = areasPricedByTable(valuation, cards);
    std::vector<FarmlandPrice> rows = listFarmlandPrices(valuation);
    for (FarmlandPrice &row : rows)
        row.vymera = areas[row];
    std::erase_if(rows, [](const FarmlandPrice &row) { return row.vymera == 0; });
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
    return row == prices.CenyNakl.end() || row->cena_m2 == 0 ? std::nullopt : std::optional(row->cena_m2);
}

void setCostPrice(ZemedelskePozemkyCeny &prices, quint32 druh, double cena_m2)
{
    if (const auto row = std::ranges::find(prices.CenyNakl, druh, &ZPCenaNakl::DRUPOZ_KOD);
        row != prices.CenyNakl.end())
        row->cena_m2 = cena_m2;
    else
        prices.CenyNakl.push_back({druh, cena_m2});
    std::erase_if(prices.CenyNakl, [](const ZPCenaNakl &row) { return row.cena_m2 == 0; });
    prices.changed = true;
}
