// Finds buildings by their code in the territorial register, thousands of them one after the other.
#pragma once

#include "cadastre/territory/ruianmanager.h"

#include <unordered_map>

class LoadedSheets;

class BuildingFinder {
public:
    // A building, and the area that keeps it alive. Both are null when it wasn't found.
    struct Found {
        CUZK_RUIAN_Manager::Area area;
        const CUZK_RUIAN_Stavba *building = nullptr;
    };

    // Notes the buildings of the sheets. It doesn't look at the sheets again, so a job may use it.
    explicit BuildingFinder(const LoadedSheets &sheets);

    // Among the buildings of the sheets, also those that are part of a parcel, as far as their areas were loaded.
    Found FindRUIANStavba(quint64 code) const;
    // In the area around the point, which is fetched when it has to be. The outlines of all areas must be ready.
    Found findAround(const geo::Point &point, quint64 code, const std::atomic<int> &stop);

private:
    using Index = std::unordered_map<quint64, Found>;

    Index ofSheets;
    std::unordered_map<quint32, Index> ofAreas;
};
