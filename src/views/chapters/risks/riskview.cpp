#include "views/chapters/risks/riskview.h"

#include "chapters/floods.h"
#include "chapters/risklists.h"
#include "toolkit/forms/openinput.h"
#include "toolkit/frame/commandids.h"
#include "valuation/risks.h"
#include "views/chapters/risks/riskgrid.h"
#include "views/chapters/risks/riskpages.h"
#include "views/shell/shell.h"

template <class View> static QWidget *createPage()
{
    auto *page = new View;
    page->refresh();
    return page;
}

View_Rizika_Tabs::View_Rizika_Tabs()
{
    addPage(Restrictions, " Omezení vlastnictví a ochrany ", {}, createPage<View_Rizika_LV>);
    addPage(CadastreAndFloods, " Rizika z KN a záplavy ", {}, createPage<View_Rizika_KN>);
    addPage(OtherRisks, " Ostatní rizika ", {}, createPage<View_Rizika_Ost>);
    addPage(RightsInFavour, " Práva ve prospěch ", {}, createPage<View_Rizika_LV_B1>);
    refresh();
}

void View_Rizika_Tabs::refresh()
{
    if (!takeOverInput(this)) // the rows may change places
        return;
    const QStringList reopened = UpdateRizika(*g_Posudek.rizika, *g_Posudek.sheets, StaleRisks::Keep);
    proposeFloodInsurance(g_Posudek);
    showTabIcons();
    for (QWidget *page : views())
        static_cast<RiskPage *>(page)->refresh();
    tellOfReopened(reopened);
}

// A tab tells whether there is anything to judge behind it.
void View_Rizika_Tabs::showTabIcons()
{
    const Rizika &risks = *g_Posudek.rizika;
    const auto any = [](const auto &list) { return std::ranges::any_of(list, &Riziko::applies); };
    const auto warning = [](bool hasEntries) { return look::icon(hasEntries ? riskIcon(Riziko::Risk) : "dialog-ok"); };
    const auto mark = [this](Page page, const QIcon &icon) { setTabIcon(page - Restrictions, icon); };
    const bool areFloodsUnknown = !sheetsWithoutFloodAnswer(*g_Posudek.sheets).empty();

    mark(Restrictions, warning(any(risks.rizika_LVC) || any(risks.rizika_Ochrany) || !unknownRelations().isEmpty()));
    mark(CadastreAndFloods, warning(any(risks.rizika_KN) || any(risks.rizika_zaplavy) || areFloodsUnknown));
    mark(OtherRisks, warning(!risks.rizika_ostatni.empty()));
    mark(RightsInFavour, any(risks.rizika_LVB1) ? look::icon(riskIcon(Riziko::Commented)) : QIcon());
}

void View_Rizika_Tabs::OnActivateView(bool active)
{
    TabView::OnActivateView(active);
    if (!active)
        g_Posudek.Save(*g_Posudek.rizika);
}

void installRisks(Shell &shell)
{
    addRiskLoadSteps();
    notices::receive(Notice::ValuedShareChanged, &shell, [] {
        if (g_Posudek.isOpen())
            tellOfReopened(UpdateRizika(*g_Posudek.rizika, *g_Posudek.sheets, StaleRisks::Keep));
    });
    shell.addValuationView<View_Rizika_Tabs>(ID_NEM_RIZIKA, "Rizika", "security-medium",
                                             {Notice::SubjectChanged, Notice::ValuedShareChanged});
}
