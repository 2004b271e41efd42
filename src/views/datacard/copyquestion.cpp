#include "views/datacard/copyquestion.h"

#include "datacard/store/cardcommands.h"
#include "toolkit/forms/messagebox.h"
#include "toolkit/grid/grid.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"
#include "views/datacard/unitdescription.h"

#include <QLabel>
#include <QVBoxLayout>

static constexpr char caption[] = "Kopírovat datovou kartu";

// Even flats that are alike lie above each other.
static void addTargets(Grid &grid, std::vector<CopyTarget> &targets, bool areUnits)
{
    using Column = GridColumn<CopyTarget>;
    constexpr int mostRows = 8; // the answers stay in sight at 200 %
    const auto state = [](const CopyTarget &target) {
        return target.hasEntries ? QString("vyplněná, údaje by se přepsaly") : QString();
    };
    grid.setAccessibleName("Další karty");
    grid.setRecords([&targets]() -> auto & { return targets; },
                    {Column("", 30, &CopyTarget::isChosen).checkAll(&CopyTarget::isProposed),
                     Column(areUnits ? "Jednotka" : "Stavba", 220, &CopyTarget::text).stretch(),
                     Column("Podlaží", 80, &CopyTarget::storey).choices(storeysOfAnyHouse()).edit(),
                     Column("Datová karta", 230, state)});
    grid.showColumn("Podlaží", areUnits);
    grid.fitRows(1, mostRows);
}

bool confirmCopy(const DKartaBase &card, const DKartaBase &source, std::vector<CopyTarget> &further)
{
    const QString question = copyQuestion(card, source, *g_Posudek.metodika);
    if (further.empty())
        return user::confirmCautiously(question, caption);
    const bool isUnit = source.GetKind() == CardKind::Unit;
    QWidget choices;
    auto *rows = new QVBoxLayout(&choices);
    rows->setContentsMargins({});
    auto *summary = new QLabel;
    rows->addWidget(summary);
    auto *grid = new Grid;
    addTargets(*grid, further, isUnit);
    rows->addWidget(grid);
    const auto count = [&further, summary, isUnit] {
        summary->setText(QString("Stejné údaje převezmou i zaškrtnuté %1 (%2 z %3):")
                             .arg(isUnit ? "jednotky" : "stavby")
                             .arg(std::ranges::count(further, true, &CopyTarget::isChosen))
                             .arg(further.size()));
    };
    QObject::connect(grid, &Grid::edited, summary, count);
    count();
    const user::Message message = {.text = question.trimmed(),
                                   .caption = caption,
                                   .icon = user::Icon::Question,
                                   .buttons = user::Buttons::YesNo,
                                   .proposesNo = true};
    return askWithChoices(message, choices) == user::Answer::Yes;
}
