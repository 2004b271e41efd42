#include "views/portfolio/installsolarview.h"

#include "inspector/selection.h"
#include "toolkit/frame/commandids.h"
#include "valuation/open/loadjob.h"
#include "views/portfolio/solarbuilding.h"
#include "views/portfolio/solarview.h"
#include "views/shell/shell.h"
#include "views/valuation/badges.h"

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
                     [&shell](const PropertyNotice &data) { openSolarView(shell, data.property); });
    notices::receive(Notice::SolarFilesChanged, &shell, [&shell, &documents] {
        g_SolarBuilding.reload();
        documents.refresh(documents.find(View_Solar2::kind));
        shell.commands().refresh();
    });
    notices::receive(Notice::PropertyListChanged, &shell, [&documents] {
        g_SolarBuilding.follow();
        const PropertyKey shown = g_SolarBuilding.property();
        QWidget *view = documents.find(View_Solar2::kind);
        if (view && shown.isSet() && !g_Posudek.sheets->findProperty(shown)) // its sheet is removed
            documents.close(view);
    });
    // Whoever selects the building on the view selects it without its figures.
    notices::receive(Notice::RefreshInspector, &shell, [&documents] {
        if (!g_Selected.solar && documents.find(View_Solar2::kind))
            g_SolarBuilding.UpdateSolarSummary();
    });
}

// They work from every window, since the list often stands on another screen than the roof. The user walks through the
// list faster than roofs are shown, and some properties have none: a flag must not hit the building before.
static void addReviewCommands(Shell &shell)
{
    const auto isSelected = [&shell] {
        const QWidget *view = shell.documents().find(View_Solar2::kind);
        return view && view->isVisible() && g_SolarBuilding.canBeChanged() && g_SolarBuilding.isSelected();
    };
    Commands &commands = shell.commands();
    commands.show(ID_SOLAR_STAV, [](CommandState &state) {
        state.icon = roofStateIcon(g_SolarNem.solar_check, g_SolarNem.solar_nevhodne);
    });
    for (const auto &[id, flag] :
         {std::pair(ID_SOLAR_CHECK, &Solar_Nem::solar_check), {ID_SOLAR_NEVHODNE, &Solar_Nem::solar_nevhodne}}) {
        const auto toggle = [isSelected, flag = flag] {
            notices::deliverPosted();
            if (isSelected())
                g_SolarBuilding.toggle(flag);
        };
        commands.on(id, toggle, [isSelected, flag = flag](CommandState &state) {
            state.enabled = isSelected();
            state.checked = g_SolarNem.*flag;
            if (g_SolarBuilding.canBeChanged())
                state.whyNot = "V seznamu je vybraná jiná nemovitost.";
        });
    }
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
    addReviewCommands(shell);
    addSteps();
}
