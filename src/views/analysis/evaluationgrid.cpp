#include "views/analysis/evaluationgrid.h"

#include "analysis/comparable.h"
#include "foundation/number.h"
#include "foundation/unitprice.h"

using Item = AnalyzaVyhodnoceniItem;
using Column = GridColumn<Item>;

QString comparableCounts(const Item &item, const QString &plus)
{
    return QString::number(item.offers) + (item.sales ? plus + QString::number(item.sales) : QString());
}

QString printModeIcon(const Item &item)
{
    return item.print_mode ? "view-hidden" : "map";
}

static quint64 idOf(const Item &item)
{
    return quint64(item.kategorie_druh) + 1;
}

// Those of rooms are whole crowns; what land loses by that would show in its value.
static QString priceText(double price, const Item &item)
{
    return isLandCategory(item.kategorie_druh) ? FormatUnitPrice(price) : FormatGrouped0(price);
}

static QString statisticsText(const Item &item)
{
    const auto text = [&item](double price) { return priceText(price, item); };
    return QString("%1  -  %2\r\nprůměr      \t%3\r\nmedián     \t%4")
        .arg(text(item.cena_m2_1), text(item.cena_m2_2), text(item.cena_prumer), text(item.cena_median));
}

static QString chosenText(const Item &item)
{
    switch (item.cena_vyber) {
    case Item::Median: return priceText(item.cena_median, item) + "\r\n\r\n(medián)";
    case Item::Own: return FormatUnitPrice(item.cena_user) + "\r\n\r\n(vlastní)";
    default: return priceText(item.cena_prumer, item) + "\r\n\r\n(průměr)";
    }
}

static void showType(const Item &item, Cell &cell)
{
    const bool isLand = isLandCategory(item.kategorie_druh);
    cell = QString(isLand ? " pozemky" : " stavby");
    cell.icons = {look::icon(isLand ? "parcel" : "building")};
}

static void showComparables(const Item &item, Cell &cell)
{
    cell = comparableCounts(item, "  +  ");
    if (!item.offers && !item.sales)
        cell.ground = look::Colour::RedMark;
}

static void showPrintMode(const Item &item, Cell &cell)
{
    cell.icons = {look::icon(printModeIcon(item))};
}

static std::vector<Item *> usedRows(AnalyzaVyhodnoceni &evaluation)
{
    std::vector<Item *> used;
    for (Item &item : evaluation.List)
        if (item.isUsed())
            used.push_back(&item);
    return used;
}

AnalyzaVyhodnoceni_GridCtrl::AnalyzaVyhodnoceni_GridCtrl(AnalyzaVyhodnoceni &evaluation)
    : evaluation(evaluation)
{
    const auto name = [](const Item &item) { return GetKategorieText(item.kategorie_druh); };
    fitRows(2);
    setEmptyText("Zatím není co vyhodnotit. Nejdříve přidejte nemovitosti do analýzy.");
    setRecords([this] { return usedRows(this->evaluation); },
               {
                   Column("Typ", 74).adapt(showType),
                   Column("Kategorie plochy", 110, name).bold().stretch(),
                   Column("analýza", 46).centred().adapt(showComparables),
                   Column("poč.DK", 45, &Item::dataCards).centred().showZero().needed(),
                   Column("Rozpětí upr. cen", 108, statisticsText).orBelow().rightAligned(),
                   Column("Určená cena", 60, chosenText).rightAligned().bold(),
                   Column("Vyhodnocení", 150, &Item::vyhodnoceni).stretch(),
                   Column("Map", 28).centred().adapt(showPrintMode),
               },
               [](const Item &item, GridRow &row) {
                   row.id = idOf(item);
                   row.lines = 3;
               });
}

Item *AnalyzaVyhodnoceni_GridCtrl::selected() const
{
    // Not the current row: the focus alone makes one current.
    const std::vector<int> chosen = selectedRows();
    const auto item = std::ranges::find(evaluation.List, chosen.empty() ? 0 : row(chosen.front()).id, idOf);
    return item == evaluation.List.end() ? nullptr : &*item;
}
