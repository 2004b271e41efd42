#include "views/pricedata/territorygrid.h"

#include "foundation/text.h"

static QString textOf(const TerritoryTree::Tip &tip)
{
    return tip.title.isEmpty() ? QString() : tip.title + "\r\n\r\n" + tip.text;
}

ObecTreeCtrl::ObecTreeCtrl(TerritoryTree &tree, QWidget *parent)
    : Grid(parent)
    , tree(tree)
{
    const auto figures = [this](TerritoryRow::Column column, const QString &title, int width) {
        const auto tip = [this, column](const GridRow &row) {
            return textOf(this->tree.tip(column, sources[row.data.toUInt()]));
        };
        return GridColumn<>(title, width).rightAligned().describe(textOf(this->tree.tip(column, nullptr))).tip(tip);
    };
    setColumns({
        GridColumn<>("Území (Okres / Obec / KÚ)", 210).stretch().checkAll(),
        figures(TerritoryRow::Territories, "KÚ", 52),
        figures(TerritoryRow::AllRecords, "CÚ celkem", 70),
        figures(TerritoryRow::Period, "Časové rozpětí", 110),
        figures(TerritoryRow::SelectedRecords, "CÚ výběr", 62),
        figures(TerritoryRow::Months, "Měsíce výběr", 85),
    });
    setFrozenColumns(1);
    connect(this, &Grid::edited, this, &ObecTreeCtrl::takeTick);
}

// The registers go by codes, people by names.
static std::vector<const TerritoryRow *> byName(const std::vector<TerritoryRow> &territories)
{
    std::vector<const TerritoryRow *> sorted;
    for (const TerritoryRow &each : territories)
        sorted.push_back(&each);
    std::ranges::sort(sorted, [](const TerritoryRow *a, const TerritoryRow *b) {
        return compareNames(a->cells[TerritoryRow::Name], b->cells[TerritoryRow::Name]) < 0;
    });
    return sorted;
}

void ObecTreeCtrl::addRows(const std::vector<TerritoryRow> &territories)
{
    for (const TerritoryRow *listed : byName(territories)) {
        const TerritoryRow &source = *listed;
        GridRow &added = addRow(0, source.level);
        added.data = uint(sources.size());
        added.expanded = source.startsExpanded();
        for (int column = 0; column < TerritoryRow::ColumnCount; ++column)
            added[column] = source.cells[std::size_t(column)];
        added[TerritoryRow::Name].bold = source.level == TerritoryRow::District;
        sources.push_back(&source);
        addRows(source.children);
    }
}

void ObecTreeCtrl::showTree()
{
    clearSelection();
    sources.clear();
    refill([this] { addRows(tree.rows()); });
    showTicks();
}

void ObecTreeCtrl::showMunicipality(quint32 code)
{
    const auto municipality = std::ranges::find_if(sources, [code](const TerritoryRow *source) {
        return source->level == TerritoryRow::Municipality && source->code == code;
    });
    const auto territory = std::ranges::find_if(municipality, sources.end(), &TerritoryRow::isTicked);
    if (territory == sources.end())
        return;
    select(int(municipality - sources.begin()));
    select(int(territory - sources.begin()));
}

void ObecTreeCtrl::showTicks()
{
    using enum look::Colour;
    static constexpr look::Colour grounds[] = {Sheet, GreenMark, YellowMark, RedMark}; // by TerritoryRow::Colour
    for (int index = 0; const TerritoryRow *source : sources) {
        GridRow &shown = row(index++);
        shown[TerritoryRow::Name] = source->check();
        shown.setGround(grounds[source->colour()]);
    }
}

void ObecTreeCtrl::takeTick(int index)
{
    if (sources.empty())
        return;
    // The heading's box has given all rows the same state.
    const bool on = row(std::max(index, 0))[TerritoryRow::Name].check == Qt::Checked;
    if (index < 0) {
        tree.tickAll(on);
    } else {
        const TerritoryRow &source = *sources[std::size_t(index)];
        tree.tick(source.level, source.code, on);
        row(index).expanded |= on;
    }
    showTicks();
    emit ticked();
}
