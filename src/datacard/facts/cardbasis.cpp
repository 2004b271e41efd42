#include "datacard/facts/cardbasis.h"

#include "valuation/open/openvaluation.h"
#include "valuation/prices.h"

#include <algorithm>

CardBasis::CardBasis(const PosudekData &valuation)
    : CardBasis(valuation, *valuation.sheets)
{
}

CardBasis::CardBasis(const PosudekData &valuation, const LoadedSheets &sheets)
    : valuation(valuation)
    , sheets(sheets)
{
}

void CardBasis::buildIndex() const
{
    for (std::size_t sheet = 0; sheet < sheets.items.size(); ++sheet) {
        LV_Item &item = *sheets.items[sheet];
        item.forEachProperty([&](PropertyKind, const auto &property) {
            properties.push_back({property.IdKN, !property.inSubject, sheet});
        });
        shares.push_back(LoadedSheets::GetValuedShare(item));
    }
    std::ranges::sort(properties);
}

std::optional<std::size_t> CardBasis::findSheet(quint32 KU, quint64 IdKN) const
{
    std::call_once(indexed, &CardBasis::buildIndex, this);
    auto listed = std::ranges::lower_bound(properties, IdKN, {}, &Listed::IdKN);
    for (; listed != properties.end() && listed->IdKN == IdKN; ++listed)
        if (KU == 0 || sheets.items[listed->sheet]->KU_Kod == KU)
            return listed->sheet;
    return {};
}

const ValuedShare &CardBasis::valuedShare(quint32 KU, quint64 IdKN) const
{
    static const ValuedShare whole;
    const auto sheet = findSheet(KU, IdKN);
    return sheet ? shares[*sheet] : whole;
}

std::optional<double> CardBasis::agriculturalPrice(quint64 IdKN, quint32 druh, quint32 ZPF) const
{
    const auto sheet = findSheet(0, IdKN);
    if (!sheet)
        return {};
    const LV_Item &item = *sheets.items[*sheet];
    return valuation.zemedelskeCeny->GetCena(item.KU_Kod, item.LV_Cislo, druh, ZPF, *valuation.marketEvaluation);
}
