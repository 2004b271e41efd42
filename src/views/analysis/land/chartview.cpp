#include "views/analysis/land/chartview.h"

#include "cadastre/codelists.h"
#include "foundation/number.h"
#include "toolkit/forms/piechart.h"
#include "valuation/open/openvaluation.h"
#include "views/analysis/land/landgrids.h"
#include "views/shell/emptysubject.h"

View_Prehledy::View_Prehledy(QWidget *parent)
    : MyFormView(parent)
    , kinds(new Pozemky_Sum_Druh_GridCtrl)
    , chart(new PieChart("Druhy pozemků"))
{
    kinds->showCostPrices(false);
    form.wide(420);
    form.group("Přehled podle druhu pozemku", 1403);
    form.add(1397, {}, kinds).fill();
    form.column(900);
    form.add(1407, {}, chart).fill();
    refresh();
}

void View_Prehledy::refresh()
{
    Pozemky_Sum summary;
    summary.Build(*g_Posudek.sheets);
    kinds->Fill(summary);

    std::vector<PieChart::Slice> slices;
    for (const Pozemky_Sum::Part &kind : summary.kinds) {
        const double area = double(kind.area);
        slices.push_back({QString("%1  %2 m2").arg(DRUPOZ_Table.shortName(kind.code), FormatGrouped0(area)), area});
    }
    chart->setEmptyText(emptySumText(summary, emptySubjectText("Předmět ocenění nemá žádný pozemek.")));
    chart->setSlices(std::move(slices));
}
