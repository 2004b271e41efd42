// "Rekapitulace": the values of all properties as the overview shows them, and their sums as the conclusion does.
#include "analysis/overview/overview.h"
#include "datacard/progress.h"
#include "datacard/subjectsums.h"
#include "foundation/rounding.h"
#include "reports/sections/naming.h"
#include "reports/sections/sheetblocks.h"
#include "reports/whole/posudekwriter.h"

namespace {

// Cost, comparative and income value, and the result.
using Amounts = std::array<double, 4>;

QStringList cellsOf(const QString &label, const QString &share, const Amounts &amounts)
{
    QStringList cells = {label, share};
    for (const double amount : amounts)
        cells += roundHalfUp(amount) != 0 ? print::number(amount) : QString();
    return cells;
}

QString resultWithoutAmount(const DKartaBase *card, bool future)
{
    if (card && card->CenyRekap.Necenotvorna)
        return "necenotvorná";
    return card && hasPrice(*card, future) ? print::number(0) : "nestanovena";
}

QStringList rowOf(const OverviewRow &row, const DKartaBase *card, bool future, const Amounts &amounts)
{
    const QString share = card && card->CenyRekap.Podil_Zadan ? shareText(card->CenyRekap.Podil_Text) : QString();
    QStringList cells = cellsOf(propertyName(row.key.kind, row.name, card), share, amounts);
    if (cells.last().isEmpty())
        cells.last() = resultWithoutAmount(card, future);
    return cells;
}

Table tableOf(const ValuedState &state, const std::vector<OverviewRow> &rows, const CardLists &cards)
{
    Table table({"Nemovitost", "Podíl", figures("Věcná hodnota [Kč]"), figures("Porovnávací hodnota [Kč]"),
                 figures("Výnosová hodnota [Kč]"), figures(state.values.priceName + " [Kč]")});
    const ConclusionValues &sums = state.values;
    const Amounts total = {sums.buildingsCost + sums.landCost, sums.comparative, sums.income, sums.price};
    Amounts rest = total;
    QString sheet;
    for (const OverviewRow &row : rows) {
        if (const QString title = sheetTitle(row.key.territory, row.key.sheet); std::exchange(sheet, title) != title)
            table.group(title);
        const OverviewValues &values = row.state(state.isFuture);
        const Amounts amounts = {values.cost.value, values.comparative.value, values.income.value, values.market.value};
        std::ranges::transform(rest, amounts, rest.begin(), std::minus());
        const DKartaBase *card = cardOfState(cards, {row.key.territory, row.key.id, state.isFuture});
        table.row(rowOf(row, card, state.isFuture, amounts));
    }
    if (std::ranges::any_of(rest, [](double amount) { return roundHalfUp(amount) != 0; }))
        table.row(cellsOf(print::prose("Rozdíl ze zaokrouhlení"), {}, rest));
    if (total != Amounts())
        table.sum(cellsOf("Celkem", {}, total));
    return table;
}

} // namespace

void PosudekWordWriter::WriteRekapitulaceNem(int level)
{
    const std::vector<OverviewRow> rows = Overview(valuation, cards).rows();
    report.fixedHeading(level, "Rekapitulace", rows.empty() ? Report::Page::Same : Report::Page::New);
    if (rows.empty())
        report.paragraph("Do předmětu ocenění není vybrána žádná nemovitost.");
    for (const ValuedState &state : valuedStates(valuation, cards)) {
        if (!state.title.isEmpty())
            report.subheading(state.title);
        report.table(tableOf(state, rows, cards));
    }
}
