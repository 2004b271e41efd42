#include "views/datacard/storeytable.h"

#include "views/datacard/tabcontrols.h"

namespace {

using Row = DKarta_Podlazi;
using Column = GridColumn<Row>;

ComboItems partItems(quint32 count)
{
    ComboItems items = {ComboItem{0, {}}};
    for (quint32 part = 1; part <= count; ++part)
        items.append({part, QString("%1. část").arg(part)});
    return items;
}

Column partColumn(const CardTab &tab)
{
    // A row keeps its part, and shows it, when the building is divided into fewer.
    const auto show = [](const Row &row, Cell &cell) {
        cell = row.cast;
        showChoice(partItems(buildingParts), cell);
    };
    return Column("Část", 52, &Row::cast)
        .choices([&tab](const Row &) { return partItems(tab.part<DKarta_Prostor>().partCount()); })
        .edit()
        .adapt(show);
}

// A storey that the building no longer has is still shown.
Column rangeColumn(const CardTab &tab, const QString &title, quint32 Row::*end)
{
    const auto offered = [&tab, isFirst = end == &Row::podlazi_kod_od](const Row &) {
        const DKarta_Prostor &space = tab.part<DKarta_Prostor>();
        return storeyItems(storeyChoices(space.PP_pocet, space.NP_pocet, space.podkrovi_pocet, isFirst, isFirst));
    };
    return Column(title, 70, end)
        .choices(offered)
        .adapt([end](const Row &row, Cell &cell) { cell = FormatPodlaziKod(row.*end); })
        .onEdit(&Row::countStoreys);
}

Column countColumn()
{
    const auto markInvalid = [](const Row &row, Cell &cell) {
        if (row.podlazi_pocet == invalidStoreyRange)
            cell.ground = look::Colour::RedMark;
    };
    return Column("Podl.", 44, [](const Row &row) { return storeyCountText(row.podlazi_pocet); })
        .centred()
        .ground(computedGround)
        .adapt(markInvalid);
}

} // namespace

void setStoreyColumns(Grid &grid, CardTab &tab, RowCommands &rows)
{
    const auto builtUpArea = [&tab](const auto &) { return tab.part<DKarta_Prostor>().zplocha; };
    grid.setRecords(
        [&tab]() -> auto & { return tab.part<DKarta_Prostor>().Podlazi; },
        {
            partColumn(tab),
            rangeColumn(tab, "Podlaží od", &Row::podlazi_kod_od).edit().needed().sum("CELKEM:"),
            rangeColumn(tab, "Podlaží do", &Row::podlazi_kod_do).editIf(std::not_fn(&Row::standsAlone)),
            Column("Výška\n[m]", 44, &Row::vyska).edit().needed(),
            Column("Zastavěná plocha\n[m2]  (výpočet)", 106, &Row::zastavena_plocha_txt)
                .orBelow()
                .stretch()
                .formula(&Row::zastavena_plocha)
                .edit(),
            Column("Z.plocha\n[m2]", 66, &Row::zastavena_plocha).ground(computedGround).needed().sum(builtUpArea),
            countColumn(),
            Column("Koef.", 38, &Row::koef).editIf(&Row::hasCoefficient).needed(&Row::hasCoefficient),
            Column("Ob. prostor\n[m3]", 92, &Row::volume).suffix(" m3").ground(computedGround).needed().sum(),
            rows.bin<Row>(),
        });
}

void showStoreyColumns(Grid &grid, const DKarta_Prostor &space)
{
    grid.showColumn("Část", space.partCount() != 0 || std::ranges::any_of(space.Podlazi, &Row::cast));
}
