#include "views/portfolio/installsolarview.h"

#include "inspector/selection.h"
#include "valuation/open/loadjob.h"
#include "views/portfolio/solarbuilding.h"
#include "views/portfolio/solarview.h"
#include "views/shell/shell.h"

static void openSolarView(Shell &shell, const PropertyKey &property)
{
    // Who walks quickly through the list has gone on since.
    if (g_Selected.property != property || !g_SolarBuilding.open(property))
        return;
    if (auto *view = qobject_cast<View_Solar2 *>(shell.documents().open(View_Solar2::kind)))
        view->showBuilding();
    shell.commands().refresh();
}

static void receiveNotices(Shell &shell)
{
    Documents &documents = shell.documents();
    notices::receive(Notice::OpenSolarView, &shell,
                     [&shell](const NoticeData &data) { openSolarView(shell, data.property); });
    notices::receive(Notice::SolarFilesChanged, &shell, [&shell, &documents](const NoticeData &) {
        g_SolarBuilding.reload();
        documents.refresh(documents.find(View_Solar2::kind));
        shell.commands().refresh();
    });
    notices::receive(Notice::MapTilesDeleted, &shell, [&documents](const NoticeData &) {
        if (auto *view = qobject_cast<View_Solar2 *>(documents.find(View_Solar2::kind)))
            view->reloadTiles();
    });
    // Whoever selects the building on the view selects it without its figures.
    notices::receive(Notice::RefreshInspector, &shell, [&documents](const NoticeData &) {
        if (!g_Selected.solar && documents.find(View_Solar2::kind))
            g_SolarBuilding.UpdateSolarSummary();
    });
}

static void addSteps()
{
    valuationSteps().saving.add(400, "solar building", [](PosudekData &, ChangedFiles &files) {
        if (!g_SolarNem.changed || g_SolarNem.path.isEmpty())
            return;
        g_SolarNem.RebuildMarks();
        files.add(g_SolarNem, g_SolarNem.path);
    });
    valuationSteps().closing.add(400, "solar building", [](PosudekData &) { g_SolarBuilding.forget(); });
    // Before the flags of all buildings are read from their files.
    loadSteps().add(890, "solar building",
                    [](LoadRun &run) { run.handOver([](PosudekData &) { SaveCurrentSolarNem(); }); });
}

void installSolarView(Shell &shell)
{
    shell.documents().add({.name = View_Solar2::kind, .title = "Solár", .icon = "solar", .create = [](const QString &) {
                               return new View_Solar2;
                           }});
    receiveNotices(shell);
    addSteps();
}
