#include "analysis/land/cardfilling.h"

#include "analysis/land/landprices.h"
#include "datacard/allcards.h"
#include "datacard/cardcreation.h"
#include "datacard/changes.h"
#include "valuation/open/farmland.h"

static void FillZemedelskaKarta(DKartaBase &card, const KN_Parcela_Ex &parcel)
{
    auto *parcelCard = card.as<DKartaParcela>();
    if (!parcelCard || !isFarmland(parcel))
        return;
    DKarta_PorovnavaciP &land = parcelCard->PorovnavaciP;
    const auto areas = areasByClass(parcel.BONITY_BPEJ);
    if (land.Ceny_Lock != DKarta_PorovnavaciP::MarketAnalysis || areas.empty())
        return;
    land.divideFarmland(parcel.DRUPOZ_KOD, areas);
    card.changed = true;
}

static void SetKartaNakladovaCena(DKartaBase &card, double cena_m2)
{
    card.visit([cena_m2](auto &own) {
        if constexpr (requires { own.NakladovaP; })
            own.changed |= Changes().store(own.NakladovaP.cena_m2, cena_m2);
    });
}

// Calls the function with each valued property that it can take, and with its card.
template <class Fill> static void fillCards(DKarta_Manager &cards, const PosudekData &valuation, Fill fill)
{
    const CardBasis basis(valuation);
    valuation.sheets->ForEachSubjectItem([&]<class Property>(const LV_Item &sheet, PropertyKind, Property &property) {
        CreateMissingCard(cards, basis, sheet, &property);
        if constexpr (std::invocable<Fill, DKartaBase &, Property &>)
            if (DKartaBase *card = cards.find({sheet.KU_Kod, property.IdKN}))
                fill(*card, property);
    });
    UpdateUsedFlags(cards, valuation.sheets->list);
    RecalculateAll(cards, basis);
}

void fillFarmlandCards(DKarta_Manager &cards, PosudekData &valuation)
{
    updateFarmlandRows(valuation);
    fillCards(cards, valuation, FillZemedelskaKarta);
}

void fillCostPrices(DKarta_Manager &cards, const PosudekData &valuation)
{
    fillCards(cards, valuation, [&valuation](DKartaBase &card, const KN_ParcelaBase &parcel) {
        if (const auto price = costPrice(valuation.zemedelskeCeny, parcel.DRUPOZ_KOD))
            SetKartaNakladovaCena(card, *price);
    });
}
