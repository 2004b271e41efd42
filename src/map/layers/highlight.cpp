#include "map/layers/highlight.h"

#include <algorithm>

template <class R> static bool contains(const std::vector<R> &records, const R &record)
{
    return std::ranges::find(records, record.Id, &R::Id) != records.end();
}

template <class R> static void addNew(std::vector<R> &records, std::span<const R *const> more)
{
    for (const R *record : more)
        if (!contains(records, *record))
            records.push_back(*record);
}

void MapHighlight::highlightParcel(Highlight kind, const CUZK_RUIAN_Parcela &parcel)
{
    *this = {kind, parcel, {}, {}};
}

void MapHighlight::addParcels(std::span<const CUZK_RUIAN_Parcela *const> parcels)
{
    addNew(highlight_parcels, parcels);
}

void MapHighlight::addBuildings(std::span<const CUZK_RUIAN_Stavba *const> buildings)
{
    addNew(highlight_buildings, buildings);
}

bool MapHighlight::isHighlightedObject(const CUZK_RUIAN_Parcela &parcel) const
{
    return highlight_object && highlight_object->Id == parcel.Id;
}

bool MapHighlight::isHighlighted(const CUZK_RUIAN_Stavba &building) const
{
    return contains(highlight_buildings, building);
}
