#include "datacard/store/pricechanges.h"

#include "cadastre/registers/territorytables.h"
#include "datacard/card.h"
#include "datacard/store/cardfile.h"
#include "datacard/store/subjectsums.h"
#include "foundation/number.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

// The valued shares by the list of owners. Files of earlier versions hold only prices of whole properties.
static QHash<CardKey, double> listedShares(const PosudekLV &list)
{
    QHash<CardKey, double> shares;
    for (const PosudekLVitem &entry : list.LV) {
        if (entry.VL_LIST.empty())
            continue;
        double share = 0;
        for (const PosudekVlItem &owner : entry.VL_LIST)
            if (owner.P_JMENOVATEL)
                share += double(owner.P_CITATEL) / double(owner.P_JMENOVATEL);
        for (const quint64 id : entry.NEM_LIST)
            shares.insert({entry.KU, id}, share);
    }
    return shares;
}

static std::vector<bool> statesOf(const PosudekMetodika &metodika)
{
    return metodika.CenaSB ? std::vector{false, true} : std::vector{false};
}

FormerPrices::FormerPrices(const CardLists &cards, const PosudekMetodika &metodika, const PosudekLV &list)
{
    const QHash<CardKey, double> shares = listedShares(list);
    const std::vector<DKartaBase *> all = cards.all();
    prices.reserve(qsizetype(all.size()));
    for (const DKartaBase *card : all)
        for (const bool future : statesOf(metodika)) {
            const CardKey key = {card->KU, card->IdKN, future};
            const DKartaBase *speaker = cardOfState(cards, key);
            if (!speaker)
                continue;
            DKarta_Ceny ceny = speaker->CenyRekap;
            if (ceny.Podil_Hodnota == unknownShare) {
                ceny.Podil_Hodnota = shares.value(key.inState(false), 1);
                ceny.Podil_Zadan = shares.contains(key.inState(false));
            }
            prices.insert(key, ceny.priceOfShare(future));
        }
}

QString FormerPrices::changesTo(const CardLists &cards, const PosudekData &valuation) const
{
    const auto shown = [&valuation](double price) { return RoundPrice(price, valuation.metodika->zaokrouhlovani); };
    constexpr double lastDecimal = 0.01; // of a price in a file
    QString lines;
    const auto compare = [&](const LV_Item &sheet, const PropertyPointer &property, bool future) {
        const CardKey key = {sheet.KU_Kod, idOf(property), future};
        const auto former = prices.find(key);
        const DKartaBase *card = cardOfState(cards, key);
        if (former == prices.end() || !card)
            return;
        const double price = card->CenyRekap.priceOfShare(future);
        if (std::abs(price - *former) <= lastDecimal || shown(price) == shown(*former))
            return;
        lines += QString("  LV %1 %2, %3%4:  %5 → %6 Kč\r\n")
                     .arg(sheet.LV_Cislo)
                     .arg(KU_Table.name(sheet.KU_Kod), FormatNemText(property), future ? ", budoucí stav" : "",
                          FormatGrouped0(shown(*former)), FormatGrouped0(shown(price)));
    };
    for (const auto &sheet : valuation.sheets->items)
        sheet->forEachValued([&](PropertyKind, auto &property) {
            for (const bool future : statesOf(*valuation.metodika))
                compare(*sheet, &property, future);
        });
    return lines.isEmpty() ? lines : "Ceny, které se načtením změnily (dosud → nyní):\r\n" + lines;
}
