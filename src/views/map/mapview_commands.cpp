// The commands of the map's window that depend on what it shows; those of the layers stand in layercommands.cpp.
#include "toolkit/frame/commandids.h"
#include "valuation/access.h"
#include "views/map/mapview.h"

#include "foundation/user.h"
#include "map/layers/picking.h"
#include "map/layers/renewing.h"
#include "map/layers/routeediting.h"
#include "toolkit/forms/waitcursor.h"
#include "valuation/open/openvaluation.h"

#include <QMenu>

// ---- the place

void ViewMap2::addViewCommands()
{
    for (const auto &[id, direction] : {std::pair(ID_MAPA_ZOOM_IN, 1), std::pair(ID_MAPA_ZOOM_OUT, -1)})
        commands.on(
            id, [this, direction = direction] { ZoomAt(direction, rect().center()); },
            enabledWhen([this] { return !mouseTool.isActive(); }, "Nejdříve dokončete měření nebo výřez."));
    commands.show(ID_MAPA_ZOOM, [this](CommandState &state) { state.text = view.scaleCaption(); });
    commands.on(ID_MAPA_UPDKN, [this] { OnUpdateKnMaps(); });
    commands.on(ID_MAPA_SEARCH1, [this] { OnSearch(MapSearchDlg::Parcel); });
    commands.on(ID_MAPA_SEARCH2, [this] { OnSearch(MapSearchDlg::Building); });
}

void ViewMap2::OnUpdateKnMaps()
{
    constexpr const char *caption = "Aktualizovat mapy";
    if (view.zoom() < Viewport::cadastreZoom)
        return user::error(QString("Území pro aktualizaci je nutné zobrazit na Zoom %1 - %2")
                               .arg(Viewport::cadastreZoom)
                               .arg(Viewport::closestZoom),
                           caption);
    if (!user::confirm("Aktualizovat mapy KN zobrazeného území ?", caption))
        return;
    const WaitCursor wait;
    deleteCadastralTiles(TileCache(), view.window());
    map.reload();
}

void ViewMap2::OnSearch(MapSearchDlg::Mode mode)
{
    MapSearchDlg dialog(mode, this);
    if (dialog.exec() != QDialog::Accepted || !dialog.parcel())
        return;
    selectFoundParcel(g_MapState, dialog.areaCode(), *dialog.parcel());
    refresh();
}

// ---- tools

void ViewMap2::addToolCommands()
{
    static constexpr std::pair<CommandId, MapTool::Kind> measures[] = {
        {ID_MAPA_MER1, MapTool::Distance},
        {ID_MAPA_MER2, MapTool::Radius},
        {ID_MAPA_MER3, MapTool::Area},
    };
    for (const auto &[id, measure] : measures) {
        const auto isChosen = [this, measure = measure] { return mouseTool.kind() == measure; };
        const auto OnMeasure = [this, isChosen, measure = measure] { setTool(isChosen() ? MapTool::None : measure); };
        commands.on(id, OnMeasure, checkedWhen(isChosen));
    }
    const auto showCutout = [this](CommandState &state) {
        state.whyNot = g_Posudek.pristupy->list.empty() ? "Nejdříve přidejte přístup (Údaje - Přidat nový přístup)."
                       : !g_MapState.show_access        ? "Nejdříve zapněte na mapě přístupy."
                       : view.zoom() < Viewport::outlineZoom
                           ? QString("Nejdříve mapu přibližte na Zoom %1 nebo bližší.").arg(Viewport::outlineZoom)
                           : QString();
        state.enabled = state.whyNot.isEmpty();
    };
    commands.onMenu(ID_MAPA_PRISTUP, std::bind_front(&ViewMap2::fillCutoutMenu, this), showCutout);
}

void ViewMap2::fillCutoutMenu(QMenu &menu)
{
    for (const Pristup &route : g_Posudek.pristupy->list)
        menu.addAction(look::icon("access"), routeCaption(g_Posudek, route.id).replace('&', "&&"), this,
                       [this, id = route.id] { OnPristupVyrez(id); });
}

void ViewMap2::OnPristupVyrez(quint64 route)
{
    if (!confirmCutout(g_Posudek, route))
        return;
    cutoutRoute = route;
    setTool(MapTool::Cutout);
}

// ---- what is being loaded

static bool areAreasLoading()
{
    return g_RuianManager.state() == CUZK_RUIAN_Manager::Loading;
}

void ViewMap2::addStatusCommands()
{
    commands.show(ID_MAPA_RINFO, [](CommandState &state) {
        const auto loaded = std::ranges::count_if(g_RuianManager.registered(), &CUZK_RUIAN_Manager_KU::loaded);
        state.text = QString("Načteno KÚ:  %1 ").arg(loaded);
    });
    commands.show(ID_MAPA_RPROGRESS, [](CommandState &state) {
        state.visible = areAreasLoading();
        state.value = -1;
    });
    commands.show(ID_MAPA_PROGRESS, [this](CommandState &state) {
        state.visible = floodPercent().has_value();
        state.value = floodPercent().value_or(0);
    });
    connect(&map, &LiveMap::changed, this, [this, told = std::optional<int>()]() mutable {
        if (std::exchange(told, floodPercent()) != floodPercent())
            program.refresh();
    });
    if (areAreasLoading())
        watchAreas();
}

// Nothing when no tiles of floods are awaited.
std::optional<int> ViewMap2::floodPercent() const
{
    const auto found = map.shown().counts.find(MapLayer::Flood);
    if (found == map.shown().counts.end() || found->second.complete())
        return {};
    return found->second.present * 100 / found->second.total;
}

// Their loader tells nobody when it ends.
void ViewMap2::watchAreas()
{
    using namespace std::chrono_literals;
    if (areAreasLoading())
        return QTimer::singleShot(100ms, this, &ViewMap2::watchAreas);
    program.refresh();
    refresh();
}
