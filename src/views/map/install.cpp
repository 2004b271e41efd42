#include "views/map/install.h"

#include "foundation/files.h"
#include "map/layers/showing.h"
#include "map/tiles/cachecleanup.h"
#include "valuation/open/openvaluation.h"
#include "views/map/mapview.h"
#include "views/shell/shell.h"

static void addCacheSteps(Shell &shell)
{
    const auto cleanup = std::make_shared<MapCacheCleanup>();
    shell.steps.starting.add(100, "map validities", [] { g_MapCfg.Load(MakeAbsolutePath("CFG/Config_Map.xml")); });
    shell.steps.startingWork.add(200, "map cache", [cleanup] { cleanup->start(TileCache(), g_MapCfg); });
    shell.steps.ending.add(190, "map cache", [cleanup] { cleanup->Stop(); });
}

static void OpenMapView(Documents &documents, int flags)
{
    QWidget *view = documents.find(ViewMap2::kind);
    if (!view && flags & CreateMap) {
        QWidget *workedIn = documents.active();
        documents.open(ViewMap2::kind);
        if (workedIn && !(flags & ActivateMap))
            documents.activate(workedIn);
    }
    if (view && flags & RefreshMap)
        documents.refresh(view);
    if (view && flags & ActivateMap)
        documents.activate(view);
}

// An open map is refreshed even when there is nothing to show: what stood out before no longer does.
static void receiveNotices(Shell &shell)
{
    Documents &documents = shell.documents();
    notices::receive(Notice::ShowOnMap, &shell, [&documents](const MapNotice &data) {
        const bool isShown = OnShowLvItemOnMap(g_MapState, *g_Posudek.sheets, data.property);
        OpenMapView(documents, isShown ? data.flags : RefreshMap);
    });
    notices::receive(Notice::ShowPriceRecordOnMap, &shell, [&documents](const SaleNotice &data) {
        if (showPriceRecordOnMap(g_MapState, data.record, data.opensMap))
            OpenMapView(documents, data.opensMap ? CreateMap | RefreshMap | ActivateMap : RefreshMap);
    });
}

void installMap(Shell &shell)
{
    addCacheSteps(shell);
    shell.documents().add({.name = ViewMap2::kind,
                           .title = "Mapa",
                           .icon = "map",
                           .create = [&shell](const QString &) { return new ViewMap2(shell.commands()); },
                           .refreshOn = {Notice::MapChanged, Notice::PriceRecordsReplaced, Notice::SolarSwitchChanged,
                                         Notice::AnalysesChanged, Notice::MethodsChanged}});
    receiveNotices(shell);
    valuationSteps().closing.add(300, "map", [](PosudekData &) { g_MapState.forgetValuation(); });
}
