#include "map/layers/picking.h"

#include "cadastre/registers/territorytables.h"
#include "foundation/job.h"
#include "foundation/notices.h"
#include "inspector/selection.h"
#include "map/layers/footprint.h"
#include "map/layers/showing.h"
#include "map/layers/viewport.h"
#include "pricedata/groups.h"
#include "pricedata/loaded.h"
#include "valuation/open/loadedsheets.h"

// ---- valued properties

namespace {

// Highlights a property if the point lies on it, and answers whether it does.
struct PropertyPicker {
    MapState &state;
    const geo::Point &point;
    Footprints footprints = {};

    bool pick(const LV_Item &sheet, const KN_Parcela_Ex &parcel)
    {
        const Footprint footprint = footprints.of(sheet, parcel);
        if (!pickLand(footprint))
            return false;
        state.addBuildings(footprint.buildings);
        return true;
    }

    bool pick(const LV_Item &sheet, const KN_Stavba_Ex &building)
    {
        const Footprint footprint = footprints.of(sheet, building);
        if (!footprint.onBuilding(point))
            return false;
        state.highlight = Highlight::Listed;
        state.addBuildings(footprint.buildings);
        return true;
    }

    bool pick(const LV_Item &sheet, const KN_Jednotka &unit)
    {
        const Footprint footprint = footprints.of(sheet, unit);
        if (!footprint.onBuilding(point) && !footprint.parcelAt(point))
            return false;
        HighlightJednotka(state, sheet, unit, false);
        return true;
    }

    bool pick(const LV_Item &sheet, const KN_PS &right) { return pickLand(footprints.of(sheet, right)); }
    bool pick(const LV_Item &, const KN_Parcela_PZE &) const { return false; }

    bool pickLand(const Footprint &footprint)
    {
        const CUZK_RUIAN_Parcela *parcel = footprint.parcelAt(point);
        if (parcel)
            state.highlightParcel(Highlight::Listed, *parcel);
        return parcel;
    }
};

} // namespace

static PropertyKey SelectLvSubjectAt(MapState &state, const LoadedSheets &sheets, const geo::Point &point)
{
    PropertyPicker picker{state, point};
    PropertyKey key;
    for (const auto &sheet : sheets.items) {
        const auto isHit = [&](PropertyKind, auto &property) {
            if (property.inSubject && picker.pick(*sheet, property))
                key = sheet->key(&property);
            return key.isSet();
        };
        if ((sheet->allBox.isEmpty() || within(point, sheet->allBox)) && sheet->anyProperty(isHit))
            break;
    }
    return key;
}

// ---- recorded sales

// Grouped as on the map, which shows a property by the outline that it had in the first of its sales in sight.
static PriceGroup SelectCenoveUdajeAt(const geo::Point &point, const geo::Box &inSight)
{
    for (const PriceGroup &group : GroupCenoveUdajeInBox(g_CenoveUdaje, inSight)) {
        const KN_CenovyUdaj_Nemovitost &property = group.firstProperty(g_CenoveUdaje);
        if (within(point, property.Box) && liesIn(point, property.Poly))
            return group;
    }
    return {};
}

// ---- the register

static void LoadRuianAreaJob(quint32 KU)
{
    const JobWindow window{.title = "Načítání RUIAN pro KÚ " + KU_Table.name(KU),
                           .startText = "Čekejte prosím ...",
                           .abortButton = "Přerušit"};
    runJob(window, [KU](Progress2 &job) { g_RuianManager.provideKU(KU, ForMap, &job.abortRequest()); });
}

// An area that could not be had is asked for again where a server may have it by now.
static bool isWorthLoading(quint32 KU)
{
    const CUZK_RUIAN_Manager::Area area = g_RuianManager.FindKU(KU);
    return !area || (!area->loaded && g_RuianManager.hasServer());
}

static void highlightWithBuildings(MapState &state, const CUZK_RUIAN_Manager_KU &area, const CUZK_RUIAN_Parcela &parcel)
{
    state.highlightParcel(Highlight::Picked, parcel);
    if (!parcel.B_KO)
        return;
    std::vector<const CUZK_RUIAN_Stavba *> buildings;
    for (const CUZK_RUIAN_Stavba &building : area.stavby)
        if (building.IdParc == parcel.Id || building.Id == parcel.B_KO)
            buildings.push_back(&building);
    state.addBuildings(buildings);
}

static void SelectRuianParcelAt(MapState &state, const geo::Point &point, bool isClose)
{
    if (g_RuianManager.state() != CUZK_RUIAN_Manager::Ready)
        return;
    const quint32 KU = g_Selected.ruianArea = g_RuianManager.areas().FindKuAtPoint(point);
    if (!KU || !isClose)
        return;
    if (state.load_ruian && isWorthLoading(KU))
        LoadRuianAreaJob(KU);
    Footprints footprints;
    const CUZK_RUIAN_Manager_KU *area = footprints.area(KU);
    if (const CUZK_RUIAN_Parcela *parcel = area ? area->FindParcelaAtPoint(point) : nullptr) {
        g_Selected.ruianParcel = *parcel;
        highlightWithBuildings(state, *area, *parcel);
    }
}

void selectAt(MapState &state, const LoadedSheets &sheets, const geo::Point &point, const TileWindow &shown)
{
    const notices::Hold untilAllIsSelected;
    state.ClearMapHighlight();
    if (const PropertyKey property = state.show_subject ? SelectLvSubjectAt(state, sheets, point) : PropertyKey();
        property.isSet()) {
        g_Selected.select(property);
        notices::post(Notice::SelectedOnMap, {.property = property});
        return;
    }
    const bool isClose = shown.Zoom >= Viewport::outlineZoom;
    g_Selected.selectPrices(state.show_prices && isClose ? SelectCenoveUdajeAt(point, shown.box()) : PriceGroup());
    SelectRuianParcelAt(state, point, isClose);
}

void selectFoundParcel(MapState &state, quint32 KU, const CUZK_RUIAN_Parcela &parcel)
{
    g_Selected.selectParcel(KU, parcel);
    state.highlightParcel(Highlight::Picked, parcel);
    state.centerOn(parcel.box);
}
