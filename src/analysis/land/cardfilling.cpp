#include "analysis/land/cardfilling.h"

#include "analysis/land/landprices.h"
#include "cadastre/registers/territorytables.h"
#include "datacard/card.h"
#include "datacard/facts/changes.h"
#include "datacard/store/allcards.h"
#include "datacard/store/cardcreation.h"
#include "valuation/comparables.h"
#include "valuation/open/commonproperties.h"
#include "valuation/open/farmland.h"
#include "valuation/open/openvaluation.h"

// Whether the whole parcel is priced by the analysis as what the cadastre says it is.
static bool followsItsKind(DKarta_PorovnavaciP &land, quint32 druh)
{
    const auto isUsed = [](const DKarta_PorovnavaciP_Item *part) { return part->druh != category::None; };
    return land.Ceny_Lock == DKarta_PorovnavaciP::MarketAnalysis && land.PlochaZ.druh == druh
           && std::ranges::count_if(land.allParts(), isUsed) == 1;
}

static bool isToFill(DKarta_PorovnavaciP &land, const KN_Parcela_Ex &parcel, const AnalyzaVyhodnoceni &analysis)
{
    return isFarmland(parcel) && followsItsKind(land, parcel.DRUPOZ_KOD)
           && analysis.chosenPrice(parcel.DRUPOZ_KOD).value_or(0) != 0;
}

static void FillZemedelskaKarta(DKartaBase &card, const KN_Parcela_Ex &parcel, const AnalyzaVyhodnoceni &analysis,
                                FarmlandCards &counts)
{
    auto *parcelCard = card.as<DKartaParcela>();
    if (!parcelCard || !isFarmland(parcel))
        return;
    DKarta_PorovnavaciP &land = parcelCard->PorovnavaciP;
    if (land.Ceny_Lock == DKarta_PorovnavaciP::AgriculturalPrices) {
        ++counts.followed;
    } else if (isToFill(land, parcel, analysis)) {
        land.divideFarmland(parcel.DRUPOZ_KOD, areasByClass(parcel, parcel.BONITY_BPEJ));
        card.changed = true;
        ++counts.filled;
    } else {
        ++counts.left;
    }
}

// False for a card without land.
static bool SetKartaNakladovaCena(DKartaBase &card, double cena_m2)
{
    return card.visit([cena_m2](auto &own) {
        if constexpr (requires { own.NakladovaP; }) {
            own.changed |= Changes().store(own.NakladovaP.cena_m2, cena_m2);
            return true;
        }
        return false;
    });
}

// Calls the function with each valued property that it can take, and with its cards. A future card that describes
// something else, such as a house on a meadow, is left out.
template <class Fill> static void fillCards(DKarta_Manager &cards, const PosudekData &valuation, Fill fill)
{
    const CardBasis basis(valuation);
    valuation.sheets->ForEachSubjectItem([&]<class Property>(const LV_Item &sheet, PropertyKind, Property &property) {
        CreateMissingCard(cards, basis, sheet, &property);
        if constexpr (std::invocable<Fill, DKartaBase &, Property &>) {
            const CardKey key = {sheet.KU_Kod, property.IdKN};
            if (DKartaBase *card = cards.find(key)) {
                fill(*card, property);
                if (DKartaBase *future = cards.find(card->GetKind(), key.inState(true)))
                    fill(*future, property);
            }
        }
    });
    UpdateUsedFlags(cards, valuation.sheets->list);
    RecalculateAll(cards, basis);
}

FarmlandCards fillFarmlandCards(DKarta_Manager &cards, PosudekData &valuation)
{
    FarmlandCards counts;
    updateFarmlandRows(valuation);
    fillCards(cards, valuation, [&](DKartaBase &card, const KN_Parcela_Ex &parcel) {
        FillZemedelskaKarta(card, parcel, *valuation.marketEvaluation, counts);
    });
    return counts;
}

static std::vector<DKartaParcela *> cardsOfBothStates(const CardLists &cards, const CardKey &key)
{
    std::vector<DKartaParcela *> found = {cards.find<DKartaParcela>(key), cards.find<DKartaParcela>(key.inState(true))};
    std::erase(found, nullptr);
    return found;
}

QStringList unfilledFarmland(const CardLists &cards, const PosudekData &valuation)
{
    const auto isFilled = [](const DKartaParcela *card) {
        return card->PorovnavaciP.Ceny_Lock == DKarta_PorovnavaciP::AgriculturalPrices;
    };
    QStringList lines;
    bool areSomeFilled = false;
    for (const auto &sheet : valuation.sheets->items) {
        QStringList unfilled;
        for (const KN_Parcela_Ex &parcel : sheet->Parcely) {
            if (!parcel.inSubject || sheet->source != SheetSource::Extract)
                continue;
            const auto states = cardsOfBothStates(cards, {sheet->KU_Kod, parcel.IdKN});
            areSomeFilled |= std::ranges::any_of(states, isFilled);
            if (std::ranges::any_of(states, [&](DKartaParcela *card) {
                    return isToFill(card->PorovnavaciP, parcel, *valuation.marketEvaluation);
                }))
                unfilled += parcel.number();
        }
        if (!unfilled.isEmpty())
            lines += QString("LV %1 %2:  %3").arg(sheet->LV_Cislo).arg(KU_Table.name(sheet->KU_Kod), firstOf(unfilled));
    }
    return areSomeFilled ? lines : QStringList();
}

int fillCostPrices(DKarta_Manager &cards, const PosudekData &valuation)
{
    int filled = 0;
    fillCards(cards, valuation, [&](DKartaBase &card, const KN_ParcelaBase &parcel) {
        if (const auto price = costPrice(*valuation.zemedelskeCeny, parcel.DRUPOZ_KOD))
            filled += SetKartaNakladovaCena(card, *price);
    });
    return filled;
}
