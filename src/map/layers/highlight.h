// What stands out on the map. It holds copies: areas are released and routes are edited while it lasts.
#pragma once

#include "cadastre/registers/ruianbuilding.h"
#include "cadastre/registers/ruianparcel.h"

#include <optional>
#include <span>

enum class Highlight {
    None = 0,
    Listed = 1, // a property of the sheets, or a parcel chosen in a list: green
    Picked = 2, // any other parcel, clicked or searched on the map: magenta
};

struct MapHighlight {
    Highlight highlight = Highlight::None;
    std::optional<CUZK_RUIAN_Parcela> highlight_object;
    std::vector<CUZK_RUIAN_Parcela> highlight_parcels;
    std::vector<CUZK_RUIAN_Stavba> highlight_buildings;

    void ClearMapHighlight() { *this = {}; }
    // Makes the parcel the one thing that stands out.
    void highlightParcel(Highlight kind, const CUZK_RUIAN_Parcela &parcel);
    // Add those that aren't there yet.
    void addParcels(std::span<const CUZK_RUIAN_Parcela *const> parcels);
    void addBuildings(std::span<const CUZK_RUIAN_Stavba *const> buildings);

    bool isHighlightedObject(const CUZK_RUIAN_Parcela &parcel) const;
    bool isHighlighted(const CUZK_RUIAN_Stavba &building) const;
};
