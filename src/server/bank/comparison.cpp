#include "analysis/analyses.h"
#include "datacard/arealayout.h"
#include "server/bank/sections.h"
#include "valuation/comparables.h"

#include <cmath>
#include <map>
#include <numeric>

using bank::amount, bank::crowns;
using Prices = std::vector<double>;

namespace {

// ---- what is compared

// What the valued properties have of a category, and what it is worth whole.
struct Compared {
    double quantity = 0; // in square metres or pieces
    double value = 0;
};
using ByCategory = std::map<quint32, Compared>;

void add(ByCategory &categories, quint32 category, const Compared &part)
{
    if (category == category::None || part.quantity == 0)
        return;
    Compared &sum = categories[category];
    sum.quantity += part.quantity;
    sum.value += part.value;
}

void addLand(ByCategory &categories, const DKarta_PorovnavaciP &land)
{
    add(categories, land.PlochaZ.druh, {double(land.PlochaZ.vymera), land.PlochaZ.hodnota});
    for (const auto member : DKarta_PorovnavaciP::parts) {
        const DKarta_PorovnavaciP_Item &part = land.*member;
        const bool isCounted = part.kategorie_jednotka == AreaUnit::Pieces;
        add(categories, part.druh, {double(isCounted ? part.ks : part.vymera), part.hodnota});
    }
}

void addCard(ByCategory &categories, const DKartaBase &card)
{
    if (!card.CenyRekap.UsesPorovnavaci(card.DK_Typ))
        return;
    if (const DKarta_Vymery *areas = card.GetVymery())
        for (const DKarta_Vymera_Item &row : areas->Vymery) {
            const bool isCounted = isCountable(row, *areas) && row.kategorie_jednotka == AreaUnit::SquareMetres;
            add(categories, row.kategorie, {isCounted ? row.z_vymera : row.quantity(), row.hodnota});
        }
    if (const auto *parcel = card.as<DKartaParcela>())
        addLand(categories, parcel->PorovnavaciP);
    else if (const auto *building = card.as<DKartaStavba>(); building && building->addsLandValue())
        addLand(categories, building->PorovnavaciP);
}

// The bank takes one kind of comparables: that of the main property, or of what is worth most where that isn't compared.
ByCategory::value_type mainCategory(const BankSource &source)
{
    ByCategory ofMain, ofAll;
    if (source.mainCard)
        addCard(ofMain, *source.mainCard);
    for (const DKartaBase *card : source.valuedCards())
        addCard(ofAll, *card);
    const ByCategory &choice = ofMain.empty() ? ofAll : ofMain;
    const auto dearest = std::ranges::max_element(choice, {}, [](const auto &entry) { return entry.second.value; });
    return dearest == choice.end() ? ByCategory::value_type() : *ofAll.find(dearest->first);
}

// ---- the comparables

// The sample's standard deviation as a part of its mean; no number for fewer than two prices.
double coefficientOfVariation(const Prices &prices)
{
    const double mean = std::accumulate(prices.begin(), prices.end(), 0.0) / double(prices.size());
    double squares = 0;
    for (const double price : prices)
        squares += (price - mean) * (price - mean);
    return std::sqrt(squares / (double(prices.size()) - 1)) / mean;
}

void writeComparable(XmlNode list, const AnalyzaItem &item)
{
    XmlNode node = list.add("Nemovitost");
    node.add("Nazev", item.db.nazev);
    node.add("Cena", amount(item.db.cena));
    node.add("Plocha", amount(item.db.vymera));
    node.add("JednotkovaCena", amount(item.db.cena_m2));
    node.add("CelkovyKoeficient", amount(item.upr.KC));
    node.add("UpravenaJednotkovaCena", amount(item.upr.cena_m2));
}

// Those that count in the category's evaluation.
std::vector<const AnalyzaItem *> evaluatedItems(const BankSource &source, quint32 category)
{
    std::vector<const AnalyzaItem *> items;
    for (const AnalyzaList *list : source.analyses.listsInUse(false, source.methods()))
        for (const AnalyzaItem &item : list->items)
            if (category != category::None && item.db.kategorie_druh == category && item.isActive()
                && item.hasUnitPrice())
                items.push_back(&item);
    return items;
}

void writeStatistics(XmlNode value, const BankSource &source)
{
    const auto &[category, compared] = mainCategory(source);
    Prices prices, adjusted;
    for (const AnalyzaItem *item : evaluatedItems(source, category)) {
        prices.push_back(item->db.cena_m2);
        adjusted.push_back(item->upr.cena_m2);
    }
    const std::vector<AnalyzaVyhodnoceniItem> &rows = source.valuation.marketEvaluation->List;
    const auto row = std::ranges::find(rows, category, &AnalyzaVyhodnoceniItem::kategorie_druh);
    const AnalyzaVyhodnoceniItem printed = row != rows.end() ? *row : AnalyzaVyhodnoceniItem();

    value.add("VariacniKoeficientPred", amount(coefficientOfVariation(prices)));
    value.add("VariacniKoeficientPo", amount(coefficientOfVariation(adjusted)));
    value.add("JednotkoveMnozstvi", amount(compared.quantity));
    value.add("JednotkovaCena", amount(compared.value / compared.quantity));
    value.add("MinJC", amount(printed.cena_m2_1));
    value.add("AvgJC", amount(printed.cena_prumer));
    value.add("MaxJC", amount(printed.cena_m2_2));
}

} // namespace

void writeComparison(XmlNode document, const BankSource &source)
{
    XmlNode value = document.add("PorovnavaciHodnota").add("StavajiciStav").add("PH");
    value.add("FCIndex", "0");
    XmlNode comparables = value.add("SrovnatelneNemovitosti");
    for (const AnalyzaList *list : source.analyses.listsInUse(false, source.methods()))
        for (const AnalyzaItem &item : list->items)
            writeComparable(comparables, item);
    writeStatistics(value, source);
    value.add("PorovnavaciHodnota", crowns(source.current.comparative));
}
