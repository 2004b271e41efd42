// Where the properties of an ownership sheet lie: their records in the territorial register.
#pragma once

#include "cadastre/territory/ruianmanager.h"
#include "valuation/open/loadedsheet.h"

#include <map>

struct Footprint {
    std::vector<const CUZK_RUIAN_Parcela *> parcels;
    std::vector<const CUZK_RUIAN_Stavba *> buildings;

    // The first parcel in which the point lies, or null.
    const CUZK_RUIAN_Parcela *parcelAt(const geo::Point &point) const;
    bool onBuilding(const geo::Point &point) const;
};

// Finds what the loaded areas have. What it finds is good for as long as it lives.
class Footprints {
public:
    // Null while the area isn't loaded.
    const CUZK_RUIAN_Manager_KU *area(quint32 KU);
    const CUZK_RUIAN_Parcela *parcel(quint32 KU, quint64 IdKN);
    // A building of the cadastre may be several of the register.
    std::vector<const CUZK_RUIAN_Stavba *> buildings(quint32 KU, quint64 IdKN);
    // A parcel that a property of the sheet names, perhaps in another area.
    const CUZK_RUIAN_Parcela *parcel(const LV_Item &sheet, const KN_ParcelaBase &named);

    // With the building that is part of it.
    Footprint of(const LV_Item &sheet, const KN_Parcela_Ex &parcel);
    // Without the land on which it stands.
    Footprint of(const LV_Item &sheet, const KN_Stavba_Ex &building);
    Footprint of(const LV_Item &sheet, const KN_Jednotka &unit);
    Footprint of(const LV_Item &sheet, const KN_PS &right);

private:
    template <class Parcels>
    std::vector<const CUZK_RUIAN_Parcela *> parcels(const LV_Item &sheet, const Parcels &named);

    std::map<quint32, CUZK_RUIAN_Manager::Area> areas;
};

// Strictly inside one of the polygons.
bool liesIn(const geo::Point &point, const geo::MultiPolygon &polygons);
