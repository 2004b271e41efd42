#include "datacard/store/subjectsums.h"

#include "cadastre/territory/ruianmanager.h"
#include "datacard/progress.h"

const DKartaBase *cardOfState(const CardLists &cards, const CardKey &key)
{
    const DKartaBase *current = cards.find(key.inState(false));
    if (!current || !key.future || current->CenyRekap.SB_stav == DKarta_Ceny::BothStates)
        return current;
    const DKartaBase *future = cards.find(key);
    return future ? future : current;
}

bool AccumulateDataCardValues(const CardLists &cards, const CardKey &key, SubjectSums &sums)
{
    const DKartaBase *card = cardOfState(cards, key);
    const bool lacksValue = !card || (!card->CenyRekap.Necenotvorna && !hasPrice(*card, key.future));
    sums.withoutValue += lacksValue;
    if (!card)
        return false;
    sums.withoutMethod += lacksValue && finalMethod(*card, key.future) == Method::None;
    if (const DKarta_Vymery *areas = card->GetVymery())
        sums.floorArea += areas->PodlahovaPlocha;
    if (const auto *building = card->as<DKartaStavba>())
        sums.builtUpArea += building->Prostor.zplocha;
    card->CenyRekap.AddToSum(card->DK_Typ, key.future, sums.prices);
    sums.pricesUnfinishedAsFinished |= !key.future && isPricedAsFinished(*card);
    return true;
}

// The building that is the property or part of it; 0 for none.
template <class Property> static quint64 buildingOf(const Property &property)
{
    if constexpr (requires { property.SOUCASTI_STAVBA; })
        return property.SOUCASTI_STAVBA.IdKN;
    else
        return std::same_as<Property, KN_Stavba_Ex> ? property.IdKN : 0;
}

SubjectSums SumSubjectCardValues(const CardLists &cards, const LoadedSheets &sheets, bool future)
{
    SubjectSums sums;
    for (const auto &sheet : sheets.items)
        sheet->forEachValued([&](PropertyKind, const auto &property) {
            if (!AccumulateDataCardValues(cards, {sheet->KU_Kod, property.IdKN, future}, sums) && buildingOf(property))
                sums.builtUpArea += GetBuiltUpAreaOnParcel(sheet->KU_Kod, buildingOf(property));
        });
    return sums;
}

CardValue currentValueOf(const DKartaBase &card, const PosudekMetodika &metodika)
{
    const DKarta_Ceny &ceny = card.CenyRekap;
    return {.excluded = ceny.Necenotvorna,
            .value = RoundPrice(ceny.priceOfShare(false), metodika.zaokrouhlovani),
            .isFound = hasPrice(card, false)};
}

CardValues cardValues(const CardLists &cards, const PosudekMetodika &metodika)
{
    return [&cards, &metodika](quint32 KU, quint64 IdKN) {
        const DKartaBase *card = cards.find({KU, IdKN});
        return card ? std::optional(currentValueOf(*card, metodika)) : std::nullopt;
    };
}
