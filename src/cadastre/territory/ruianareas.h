// The outlines of all cadastral areas of the country.
#pragma once

#include "cadastre/territory/boxgrid.h"
#include "cadastre/territory/packedoutline.h"
#include "cadastre/territory/ruianfile.h"

#include <atomic>

class CUZK_RUIAN_KU_ALL {
public:
    struct Area {
        quint32 KOD = 0;
        std::vector<quint32> Border; // codes of the neighbouring areas
        geo::Box box;
        PackedOutline outline;
    };

    // Reads the areas of the index file until the flag is set. Those whose outline is damaged are left out.
    RuianResult load(const QString &path, const std::atomic<int> &stop);
    void clear();

    const std::vector<Area> &list() const { return areas; }
    // Null when the country has no such area.
    const Area *find(quint32 KOD) const;
    // The code of the area in which the point lies, 0 outside the country.
    quint32 FindKuAtPoint(const geo::Point &point) const;

private:
    void BuildGeoMap();

    std::vector<Area> areas;
    BoxGrid grid;
};
