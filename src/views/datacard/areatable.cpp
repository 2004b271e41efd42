#include "views/datacard/areatable.h"

#include "views/datacard/tabcontrols.h"

namespace {

using Row = DKarta_Vymera_Item;
using Column = GridColumn<Row>;

// The menu names the room too, so what is left to enter is its size. The grid is still at work with the click.
void goOnToSize(Grid &grid)
{
    constexpr int sizeColumn = 4;
    const auto open = [&grid] {
        const int row = grid.currentRow();
        if (row >= 0 && std::as_const(grid).row(row)[sizeColumn].isEmpty())
            grid.edit(row, sizeColumn);
    };
    QMetaObject::invokeMethod(&grid, open, Qt::QueuedConnection);
}

Column countableTypeColumn(CardTab &tab, Grid &grid)
{
    const auto choose = [&tab, &grid](Row &row, const CellClick &where) {
        const auto types = countableTypesOf(tab.card());
        const auto id = chooseAtCell(countableTypeMenu(types), where);
        if (const auto chosen = id ? chosenCountableType(types, *id) : std::nullopt) {
            row.setCountableType(*chosen->type);
            row.nazev = chosen->room;
            tab.changed();
            goOnToSize(grid);
        }
    };
    const auto onlyCountable = [&tab](const Row &row, Cell &cell) {
        if (!isCountable(row, tab.part<DKarta_Vymery>()))
            cell = Cell();
    };
    return Column("Započitatelný typ", 140, &Row::z_typ_txt)
        .stretch()
        .icon(menuIcon)
        .needed()
        .onClick(choose)
        .tabStop()
        .adapt(onlyCountable);
}

Column roomColumn(CardTab &tab)
{
    const auto offered = [&tab](const Row &row) {
        return isCountable(row, tab.part<DKarta_Vymery>()) ? QStringList() : roomNames(row.kategorie);
    };
    return Column("Místnost / prostor", 140, &Row::nazev)
        .stretch()
        .edit()
        .suggestions(offered)
        .adapt([offered](const Row &row, Cell &cell) { cell.hasChoices = !offered(row).isEmpty(); });
}

Column countableCoefficientColumn()
{
    const auto showWhatCounts = [](const Row &row, Cell &cell) {
        if (!row.countsOnItsStorey())
            cell = 0.0;
        if (!row.z_redukce)
            return;
        cell = QString();
        cell.icons = {look::icon("dialog-warning")};
    };
    const auto explain = [](const Row &row) -> QString {
        if (!row.countsOnItsStorey())
            return "Koeficient započitatelné plochy\n\nSamostatné schodiště se započítává jen v 1.NP.";
        return QString("Koeficient započitatelné plochy\n\n")
               + (row.z_redukce ? "Podle metodiky je plocha balkonů/teras/lodžií redukována na maximálně 20% z "
                                  "podlahové plochy bytu."
                                : "Koeficient podle metodiky (odkaz na PDF s metodikou je nad tabulkou)");
    };
    return Column("Zap.k", 40, &Row::z_koef).adapt(showWhatCounts).tip(explain);
}

// Red while the row doesn't count for want of it, and tells why.
Column neededToCount(Column column, const CardTab &tab, CountingGap gap, const QString &reason)
{
    const auto isMissing = [&tab, gap](const Row &row) { return countingGap(row, tab.part<DKarta_Vymery>()) == gap; };
    return column
        .adapt([isMissing](const Row &row, Cell &cell) {
            if (isMissing(row))
                cell.ground = look::Colour::RedMark;
        })
        .tip([isMissing, reason](const Row &row) { return isMissing(row) ? reason : QString(); });
}

// What the program works out stands on a ground of its own.
Column computed(Column column)
{
    return column.ground(computedGround);
}

} // namespace

void setAreaColumns(Grid &grid, CardTab &tab, RowCommands &rows)
{
    const auto asksLowPart = [&tab](const Row &row) { return hasLowPart(row, tab.part<DKarta_Vymery>()); };
    const Column lowPart = Column("pod 1.3m", 44, &Row::vymera_pod13).editIf(asksLowPart).needed(asksLowPart);
    grid.setRecords([&tab]() -> auto & { return tab.part<DKarta_Vymery>().Vymery; },
                    {
                        neededToCount(storeyColumn<Row>(tab, 66), tab, CountingGap::NoStorey,
                                      "Samostatné schodiště se započítá jen v 1.NP. Vyberte podlaží."),
                        categoryColumn<Row>(tab),
                        neededToCount(countableTypeColumn(tab, grid), tab, CountingGap::NoType,
                                      "Plocha se započítá až podle vybraného typu."),
                        roomColumn(tab),
                        Column("Výměra (výpočet)", 116, &Row::vymera_txt)
                            .orBelow()
                            .stretch()
                            .formula(&Row::vymera)
                            .edit()
                            .needed(isMeasured),
                        computed(Column("m2", 56, &Row::vymera)),
                        neededToCount(lowPart, tab, CountingGap::LowPartTooLarge,
                                      "Plocha pod 1,3 m je větší než celá výměra, nic se proto nezapočítá."),
                        piecesColumn<Row>(),
                        Column("K1", 40, &Row::K1).edit(),
                        Column("K2", 40, &Row::K2).edit(),
                        Column("K3", 40, &Row::K3).edit(),
                        computed(Column("Hodnota", 76, &Row::hodnota).decimals(0)),
                        computed(countableCoefficientColumn()),
                        computed(Column("Započ.pl.", 60, &Row::z_vymera)),
                        rows.bin<Row>(),
                    },
                    [](const Row &, GridRow &row) { row.lines = 2; });
    grid.setFrozenColumns(2); // up to the category
}

void showAreaColumns(Grid &grid, const DKarta_Vymery &areas, bool isCompared)
{
    for (const char *countable : {"Započitatelný typ", "Zap.k", "Započ.pl."})
        grid.showColumn(countable, areas.zap_plochy);
    // Few rows need these two, and a small screen has no room to spare.
    grid.showColumn("pod 1.3m",
                    std::ranges::any_of(areas.Vymery, [&](const Row &row) { return hasLowPart(row, areas); }));
    grid.showColumn("ks", std::ranges::any_of(areas.Vymery, isCounted));
    grid.showColumn("K1", areas.K1);
    grid.showColumn("K2", areas.K2);
    grid.showColumn("K3", areas.K3);
    grid.showColumn("Hodnota", isCompared && (areas.K1 || areas.K2 || areas.K3));
}
