// From the comparables' adjusted unit prices to one row of statistics for each category.
#include "analysis/analyses.h"
#include "datacard/store/allcards.h"
#include "foundation/rounding.h"
#include "valuation/comparables.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

#include <cmath>
#include <numeric>

using Row = AnalyzaVyhodnoceniItem;

// To whole crowns, rents of the cadastre's kinds of land to hellers. A square metre of land may cost so little that this
// would change its price noticeably: such a price keeps as many decimals as it takes.
static double roundPrice(double price, bool rent, quint32 code)
{
    constexpr double mostChange = 0.0025;
    int decimals = rent && code < category::Residential ? 2 : 0;
    const auto rounded = [&] { return roundHalfUp(price, std::pow(10.0, -decimals)); };
    while (isLandCategory(code) && std::abs(rounded() - price) > mostChange * std::abs(price))
        ++decimals;
    return rounded();
}

static std::vector<double> sortedPrices(const std::vector<AnalyzaList *> &lists, quint32 code)
{
    std::vector<double> prices;
    for (const AnalyzaList *list : lists)
        for (const AnalyzaItem &item : list->items)
            if (item.isActive() && item.db.kategorie_druh == code && item.hasUnitPrice())
                prices.push_back(item.upr.cena_m2);
    std::ranges::sort(prices);
    return prices;
}

static void setStatistics(Row &row, const std::vector<double> &sorted, bool rent)
{
    row.cena_m2_1 = row.cena_m2_2 = row.cena_prumer = row.cena_median = 0;
    const std::size_t count = sorted.size();
    if (count == 0)
        return;
    row.cena_m2_1 = sorted.front();
    row.cena_m2_2 = std::max(sorted.back(), 0.0);
    const double sum = std::accumulate(sorted.begin(), sorted.end(), 0.0);
    row.cena_prumer = roundPrice(sum / double(count), rent, row.kategorie_druh);
    row.cena_median = roundPrice((sorted[(count - 1) / 2] + sorted[count / 2]) / 2, rent, row.kategorie_druh);
}

static Row &rowOf(std::vector<Row> &rows, quint32 code)
{
    const auto row = std::ranges::find(rows, code, &Row::kategorie_druh);
    return row != rows.end() ? *row : rows.emplace_back(Row{.kategorie_druh = code});
}

static void evaluate(std::vector<Row> &rows, std::vector<AnalyzaList *> lists, const MetodikaCena &methods,
                     const CardLists &cards)
{
    const bool rent = lists.front()->kind.rent;
    for (AnalyzaList *list : lists)
        std::ranges::for_each(list->items, &AnalyzaItem::ComputeAdjusted);
    std::erase_if(lists, [&methods](const AnalyzaList *list) { return !list->kind.isUsedBy(methods); });

    for (Row &row : rows) {
        row.offers = row.sales = row.dataCards = 0;
        row.isInCards = false;
        setStatistics(row, {}, rent);
    }
    for (const KategorieListItem &used : categoriesInUse(lists, cards).items) {
        if (!used.offers && !used.sales && !used.isInCards) // its comparables are switched off
            continue;
        Row &row = rowOf(rows, used.kategorie);
        row.offers = used.offers;
        row.sales = used.sales;
        row.dataCards = used.dataCards;
        row.isInCards = used.isInCards;
        setStatistics(row, sortedPrices(lists, used.kategorie), rent);
    }
    std::erase_if(rows, [](const Row &row) { return !row.isUsed() && !row.isEdited(); });
    std::ranges::stable_sort(rows, {}, [](const Row &row) { return categoryOrder(row.kategorie_druh); });
}

static const KategorieList &ofCards(const CardCategories &categories, const ListKind &kind)
{
    if (kind.rent)
        return kind.land ? categories.unleasedLand : categories.unleasedRooms;
    return kind.land ? categories.comparedLand : categories.comparedRooms;
}

KategorieList categoriesInUse(const std::vector<AnalyzaList *> &lists, const CardLists &cards, bool withNone)
{
    const CardCategories cardCategories = lists.empty() ? CardCategories() : BuildKategorie(cards);
    KategorieList used;
    const KategorieList *counted = nullptr;
    for (const AnalyzaList *list : lists) {
        for (const KategorieListItem &item : list->CountKategorie(withNone).items)
            used.AddComparable(item.kategorie, item.podkategorie, item.comparables, item.offers, item.sales, true);
        // Offers and sales serve the same cards.
        if (const KategorieList *needed = &ofCards(cardCategories, list->kind);
            std::exchange(counted, needed) != needed)
            for (const KategorieListItem &item : needed->items)
                used.AddCardCount(item.kategorie, item.podkategorie, item.dataCards);
    }
    std::ranges::sort(used.items, {}, [](const KategorieListItem &item) { return categoryOrder(item.kategorie); });
    return used;
}

void Analyzy::EvaluatePorovnavaci(PosudekData &valuation, const CardLists &cards)
{
    evaluate(valuation.marketEvaluation->List, marketLists(), valuation.metodika->soucasna, cards);
}

void Analyzy::EvaluateVynosova(PosudekData &valuation, const CardLists &cards)
{
    evaluate(valuation.rentEvaluation->List, rentLists(), valuation.metodika->soucasna, cards);
}
