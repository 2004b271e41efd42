#include "map/layers/footprint.h"

bool liesIn(const geo::Point &point, const geo::MultiPolygon &polygons)
{
    return std::ranges::any_of(polygons, [&](const geo::Polygon &polygon) { return within(point, polygon); });
}

const CUZK_RUIAN_Parcela *Footprint::parcelAt(const geo::Point &point) const
{
    const auto found = std::ranges::find_if(parcels, [&](const CUZK_RUIAN_Parcela *parcel) {
        return within(point, parcel->box) && within(point, parcel->Poly);
    });
    return found == parcels.end() ? nullptr : *found;
}

bool Footprint::onBuilding(const geo::Point &point) const
{
    return std::ranges::any_of(buildings,
                               [&](const CUZK_RUIAN_Stavba *building) { return liesIn(point, building->Poly); });
}

const CUZK_RUIAN_Manager_KU *Footprints::area(quint32 KU)
{
    const auto [place, isNew] = areas.try_emplace(KU);
    if (isNew)
        place->second = g_RuianManager.FindKU(KU);
    return place->second && place->second->loaded ? place->second.get() : nullptr;
}

const CUZK_RUIAN_Parcela *Footprints::parcel(quint32 KU, quint64 IdKN)
{
    const CUZK_RUIAN_Manager_KU *records = IdKN ? area(KU) : nullptr;
    return records ? records->findParcel(IdKN) : nullptr;
}

std::vector<const CUZK_RUIAN_Stavba *> Footprints::buildings(quint32 KU, quint64 IdKN)
{
    const CUZK_RUIAN_Manager_KU *records = IdKN ? area(KU) : nullptr;
    return records ? records->FindOnParcel(IdKN) : std::vector<const CUZK_RUIAN_Stavba *>();
}

const CUZK_RUIAN_Parcela *Footprints::parcel(const LV_Item &sheet, const KN_ParcelaBase &named)
{
    return parcel(named.KATUZE_KOD ? named.KATUZE_KOD : sheet.KU_Kod, named.IdKN);
}

template <class Parcels>
std::vector<const CUZK_RUIAN_Parcela *> Footprints::parcels(const LV_Item &sheet, const Parcels &named)
{
    std::vector<const CUZK_RUIAN_Parcela *> found;
    for (const KN_ParcelaBase &one : named)
        if (const CUZK_RUIAN_Parcela *record = parcel(sheet, one))
            found.push_back(record);
    return found;
}

Footprint Footprints::of(const LV_Item &sheet, const KN_Parcela_Ex &own)
{
    Footprint footprint;
    if (const CUZK_RUIAN_Parcela *record = parcel(sheet.KU_Kod, own.IdKN))
        footprint.parcels = {record};
    if (own.hasBuildingPart)
        footprint.buildings = buildings(sheet.KU_Kod, own.SOUCASTI_STAVBA.IdKN);
    return footprint;
}

Footprint Footprints::of(const LV_Item &sheet, const KN_Stavba_Ex &building)
{
    return {{}, buildings(sheet.KU_Kod, building.IdKN)};
}

Footprint Footprints::of(const LV_Item &sheet, const KN_Jednotka &unit)
{
    Footprint footprint{parcels(sheet, unit.Parcely), {}};
    for (const KN_Stavba_Ex &house : unit.Stavby)
        std::ranges::copy(buildings(sheet.KU_Kod, house.IdKN), std::back_inserter(footprint.buildings));
    return footprint;
}

Footprint Footprints::of(const LV_Item &sheet, const KN_PS &right)
{
    return {parcels(sheet, right.PARCELY), buildings(sheet.KU_Kod, right.SOUCASTI_STAVBA.IdKN)};
}
