// What the map's window shows, for the whole program. It belongs to the UI thread, and no picture of a report reads it.
// Whoever changes it tells the window:
//
//     g_MapState.show_access = true;
//     g_MapState.highlightParcel(Highlight::Listed, parcel);
//     notices::post(Notice::MapChanged);
#pragma once

#include "map/layers/highlight.h"
#include "map/tiles/layers.h"
#include "map/tiles/shapes.h"

struct MapState : MapHighlight {
    MapLayer base_map = MapLayer::OpenStreetMap;
    bool show_kn = true;
    bool show_hpb = false;
    bool show_ov = true;
    bool show_vb = false;
    bool show_roads = false;
    bool flood = false;
    bool noise = false;
    int flood_transparency = 60; // how opaque floods and noise are, in per cent

    bool show_subject = true;
    bool show_all_lv = false;
    bool show_legal = false;
    bool show_prices = false;
    bool show_analysis = false;
    bool show_access = false;

    std::optional<geo::Box> center_box; // that the window goes to when it is next refreshed
    bool load_ruian = true;             // a click into an area that isn't loaded loads it
    bool not_selecting = true;          // the valued properties aren't being chosen

    using Switch = bool MapState::*;
    // Switches that base map on, or off when it is on.
    void OnBaseMap(MapLayer layer);
    // Turns a switch over, and with it those that it needs or excludes.
    void toggle(Switch layer);
    void switchOn(Switch layer);
    // The choosing of the valued properties begins or ends.
    void setSelecting(bool selecting);
    // Without a box the map stays where it is.
    void centerOn(const geo::Box &box);
    // Nothing stands out or is being chosen any more, and there is no place to go to.
    void forgetValuation();

    MapLayers tileLayers() const;
    // Fills would hide what easements and legal relations draw.
    Fill buildingFill() const { return show_vb || show_legal ? Fill::ForwardHatch : Fill::Light; }
};

extern MapState g_MapState;
