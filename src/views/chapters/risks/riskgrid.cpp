#include "views/chapters/risks/riskgrid.h"

#include "foundation/notices.h"
#include "valuation/risks.h"

#include <QMouseEvent>

QString riskIcon(Riziko::State state)
{
    return state == Riziko::NotEvaluated ? "risk-none" : state == Riziko::Risk ? "risk" : "risk-comment";
}

QString riskMeaning(Riziko::State state)
{
    switch (state) {
    case Riziko::NotEvaluated: return "Není rizikem - nevypíše se do ocenění";
    case Riziko::Risk: return "Označené riziko (lze přidat i podmínku platnosti ceny)";
    default: return "Komentované omezení - není rizikem (nelze přidat podmínku)";
    }
}

// ---- what is shown

bool RiskGrid::shows(const Riziko &entry) const
{
    return entry.applies || kind == RiskKind::Other;
}

void RiskGrid::showState(const Riziko &entry, Cell &cell)
{
    cell.icons = {look::icon(riskIcon(entry.is_riziko))};
    cell.alignment = Qt::AlignHCenter;
}

// Where a click would do nothing, nothing invites it.
void RiskGrid::showCondition(const Riziko &entry, Cell &cell)
{
    cell.clickable = entry.is_riziko == Riziko::Risk;
    if (entry.is_podminka || cell.clickable)
        cell.icons = {look::icon(entry.is_podminka ? conditionIcon : riskIcon(Riziko::NotEvaluated))};
    cell.alignment = Qt::AlignHCenter;
}

void RiskGrid::showText(const QString &text, bool isWanted, Cell &cell)
{
    cell.clickable = isWanted;
    if (!isWanted)
        return;
    cell = text;
    cell.icons = {look::icon("document-edit")};
    if (text.isEmpty())
        cell.ground = look::Colour::RedMark;
}

// What the program has found is shown whole, even where its lines break; of a long text the beginning is enough.
void RiskGrid::completeRow(const Riziko &entry, GridRow &row) const
{
    constexpr int linesOfText = 5, roomPerLine = 3;
    const int ownColumns = hasConditions() ? 2 : 1; // at either side
    row.lines = linesOfText;
    for (int column = ownColumns; column < int(row.cells().size()) - ownColumns; ++column)
        row.lines =
            std::clamp<int>(roomPerLine * int(row[column].text().count('\n') + 1), row.lines, GridRow::allLines);
    if (entry.is_riziko == Riziko::NotEvaluated)
        row.setColour(look::Colour::Muted);
}

// ---- what the user does

void RiskGrid::switchState(Riziko &entry)
{
    if (hasConditions())
        entry.nextState();
    else
        entry.toggleCommented();
    g_Posudek.rizika->changed = true;
}

void RiskGrid::switchCondition(Riziko &entry)
{
    entry.toggleCondition();
    g_Posudek.rizika->changed = true;
}

// The third state is two clicks away, and nobody waits between them.
void RiskGrid::mouseDoubleClickEvent(QMouseEvent *event)
{
    if (currentColumn() == 0)
        mousePressEvent(event);
    else
        Grid::mouseDoubleClickEvent(event);
}

static void write(RizikoDlg &&dialog)
{
    const notices::Hold quiet; // a refresh would sort the lists, and move the entry away under the dialog
    dialog.exec();
    g_Posudek.rizika->changed = true;
}

void RiskGrid::writeEvaluation(Riziko &entry, const RiskTopic &topic)
{
    const QString title = kind == RiskKind::InFavour ? "Vyhodnocení věcného práva"
                          : kind == RiskKind::Other || entry.is_riziko == Riziko::Risk
                              ? "Vyhodnocení rizika"
                              : codeText(Riziko::is_rizikoTable, Riziko::Commented);
    write(RizikoDlg(RizikoDlg::Evaluation, title, riskIcon(entry.is_riziko), topic, entry.r_text, this));
}

void RiskGrid::writeCondition(Riziko &entry, RiskTopic topic)
{
    if (kind == RiskKind::Other)
        topic.header.clear();
    write(RizikoDlg(RizikoDlg::Condition, conditionMeaning, conditionIcon, topic, entry.p_text, this));
}
