#include "map/layers/showing.h"

#include "map/layers/footprint.h"
#include "pricedata/loaded.h"
#include "valuation/open/loadedsheets.h"

static void highlightAll(MapState &state, const Footprint &footprint)
{
    state.highlight = Highlight::Listed;
    state.addParcels(footprint.parcels);
    state.addBuildings(footprint.buildings);
}

static void centerOnFirstHighlighted(MapState &state)
{
    if (!state.highlight_parcels.empty())
        state.centerOn(state.highlight_parcels.front().box);
    else if (!state.highlight_buildings.empty())
        state.centerOn(state.highlight_buildings.front().box);
}

void HighlightJednotka(MapState &state, const LV_Item &sheet, const KN_Jednotka &unit, bool centre)
{
    Footprints footprints;
    highlightAll(state, footprints.of(sheet, unit));
    if (centre)
        centerOnFirstHighlighted(state);
}

namespace {

// Each kind of property answers whether the map is worth opening for it.
struct PropertyShower {
    MapState &state;
    const LV_Item &sheet;
    Footprints footprints = {};

    bool operator()(const KN_Parcela_Ex *parcel)
    {
        const Footprint footprint = footprints.of(sheet, *parcel);
        if (footprint.parcels.empty())
            return false;
        showParcel(*footprint.parcels.front());
        state.addBuildings(footprint.buildings);
        return true;
    }

    bool operator()(const KN_Stavba_Ex *building)
    {
        if (const Footprint footprint = footprints.of(sheet, *building); !footprint.buildings.empty())
            showAll(footprint);
        else if (!building->ParcelyStavby.empty())
            if (const CUZK_RUIAN_Parcela *land = footprints.parcel(sheet, building->ParcelyStavby.front()))
                showParcel(*land);
        return true;
    }

    bool operator()(const KN_Jednotka *unit)
    {
        HighlightJednotka(state, sheet, *unit, true);
        return true;
    }

    bool operator()(const KN_PS *right)
    {
        showAll(footprints.of(sheet, *right));
        return true;
    }

    bool operator()(const KN_Parcela_PZE *) const { return false; }

    void showParcel(const CUZK_RUIAN_Parcela &parcel)
    {
        state.highlightParcel(Highlight::Listed, parcel);
        state.centerOn(parcel.box);
    }

    void showAll(const Footprint &footprint)
    {
        highlightAll(state, footprint);
        centerOnFirstHighlighted(state);
    }
};

} // namespace

bool OnShowLvItemOnMap(MapState &state, const LoadedSheets &sheets, const PropertyKey &key)
{
    const LV_Item *sheet = sheets.find(key);
    if (!sheet)
        return false;
    state.ClearMapHighlight();
    if (key.isItem()) {
        const auto found = sheets.findProperty(key);
        if (!found || !std::visit(PropertyShower{state, *sheet}, found->property))
            return false;
    } else if (key.kind == PropertyKind::SheetSubject) {
        state.centerOn(sheet->allBox);
    } else if (key.isSet()) {
        state.switchOn(&MapState::show_legal);
        state.centerOn(sheet->relationsBox);
    }
    state.show_subject = true;
    return true;
}

bool showPriceRecordOnMap(MapState &state, qint64 index, bool switchOn)
{
    if (switchOn)
        state.switchOn(&MapState::show_prices);
    if (state.show_prices && index >= 0 && index < std::ssize(g_CenoveUdaje.records))
        state.centerOn(g_CenoveUdaje.records[std::size_t(index)].Box);
    return state.show_prices;
}
