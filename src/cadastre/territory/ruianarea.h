// What the territorial register says of one cadastral area. It never changes once it is loaded, and lives for as long
// as anybody holds it, so pointers into it are good for that time.
#pragma once

#include "cadastre/registers/ruianbuilding.h"
#include "cadastre/registers/ruianparcel.h"
#include "cadastre/registers/ruianterritory.h"
#include "cadastre/territory/boxgrid.h"
#include "cadastre/territory/ruianfile.h"

struct CUZK_RUIAN_Manager_KU {
    quint32 KOD = 0;
    bool loaded = false; // otherwise there are no records yet
    CUZK_RUIAN_KU ku;
    std::vector<CUZK_RUIAN_Parcela> parcely;
    std::vector<CUZK_RUIAN_Stavba> stavby;
    std::vector<CUZK_RUIAN_Boundary> boundaries;

    // Reads the area's four files from the folder.
    RuianResult load(const QString &folder);

    // The first parcel in which the point lies, not counting its edge; null when there is none.
    const CUZK_RUIAN_Parcela *FindParcelaAtPoint(const geo::Point &point) const;
    const CUZK_RUIAN_Parcela *findParcel(quint64 Id) const;
    const CUZK_RUIAN_Stavba *findBuilding(quint64 Id) const;

    // The building object with that identifier of the cadastre that has the house number, otherwise the first one with
    // that identifier; null when there is none.
    const CUZK_RUIAN_Stavba *FindStavbaOnParcel(quint64 IsKnId, quint32 houseNumber) const;
    // All building objects with that identifier.
    std::vector<const CUZK_RUIAN_Stavba *> FindOnParcel(quint64 IsKnId) const;
    // One record for all of them: their house numbers, outlines and the sums of their figures; all else is the first
    // one's. Without an Id when there is none.
    CUZK_RUIAN_Stavba wholeBuilding(quint64 IsKnId) const;

private:
    // Ids with the places of their records, sorted.
    using Index = std::vector<std::pair<quint64, int>>;

    void enterParcels();

    BoxGrid parcelGrid;
    Index parcelsById, buildingsByKnId;
};
