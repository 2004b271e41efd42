#include "views/portfolio/solarbuilding.h"

#include "foundation/files.h"
#include "foundation/notices.h"
#include "inspector/selection.h"
#include "map/tiles/tilewindow.h"
#include "portfolio/solar/flags.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

SolarBuilding g_SolarBuilding;

// ---- the record

bool SolarBuilding::open(const PropertyKey &property)
{
    const auto found = g_Posudek.sheets->findProperty(property);
    const quint64 building = found ? solarBuildingOf(found->property).IdKN : 0;
    if (!building || !FileExists(solarFilePath(g_Posudek.folders.solar, building)))
        return false;
    if (SaveCurrentSolarNem()) {
        shownProperty = property;
        id = building;
        reload();
    }
    return true;
}

void SolarBuilding::reload()
{
    if (!id)
        return;
    LoadSolarNem(g_Posudek.folders.solar, id, g_SolarNem);
    UpdateSolarSummary();
}

void SolarBuilding::follow()
{
    if (!id || g_Posudek.sheets->findProperty(shownProperty))
        return;
    const bool wasSelected = isSelected();
    const auto stands = [this](const auto &sheet) {
        return sheet->anyProperty([&](PropertyKind, auto &property) {
            if (solarBuildingOf(&property).IdKN != id)
                return false;
            shownProperty = sheet->key(&property);
            return true;
        });
    };
    if (std::ranges::any_of(g_Posudek.sheets->items, stands) && wasSelected)
        notices::post(Notice::SelectedCard, {.property = shownProperty});
}

void SolarBuilding::forget()
{
    Reset(g_SolarNem);
    *this = {};
}

bool SolarBuilding::isSelected() const
{
    return id && g_Selected.property == shownProperty;
}

bool SolarBuilding::isUnreadable() const
{
    constexpr int farthestZoom = 20, mostColumns = 31, mostRows = 32;
    if (g_SolarNem.path.isEmpty() || g_SolarNem.box.isEmpty())
        return true;
    const TileWindow tiles = TileWindow::spanning(farthestZoom, worldPixels(g_SolarNem.box, farthestZoom));
    return tiles.TilesX > mostColumns || tiles.TilesY > mostRows;
}

// ---- changes

void SolarBuilding::changed()
{
    g_SolarNem.changed = true;
    UpdateSolarSummary();
}

void SolarBuilding::toggle(bool Solar_Nem::*flag)
{
    g_SolarNem.*flag = !(g_SolarNem.*flag);
    g_SolarNem.changed = true;
    // The same building may be listed on several sheets.
    for (const auto &sheet : g_Posudek.sheets->items)
        sheet->forEachProperty([&](PropertyKind, auto &property) {
            if (solarBuildingOf(&property).IdKN != id)
                return;
            property.solarReviewed = g_SolarNem.solar_check;
            property.solarUnsuitable = g_SolarNem.solar_nevhodne;
            notices::send(Notice::RefreshSolarIcon, {.property = sheet->key(&property)});
        });
}

// ---- figures

void SolarBuilding::UpdateSolarSummary() const
{
    if (!isSelected())
        return;
    const auto found = g_Posudek.sheets->findProperty(shownProperty);
    if (found && !g_SolarNem.path.isEmpty())
        g_Selected.addSolar(
            ComputeVypocet(g_SolarNem, g_Posudek.metodika->Solar, solarBuildingOf(found->property).ZPVYBU_KOD));
    else if (g_Selected.solar)
        g_Selected.select(shownProperty);
}
