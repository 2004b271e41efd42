// A cadastral area as the territorial register describes it.
#pragma once

#include "foundation/geo/wkt.h"

struct CUZK_RUIAN_KU {
    static constexpr const char *element = "KU";
    static std::span<const Field> fields();
    static constexpr std::size_t maxNeighbours = 25;

    quint32 KOD = 0;
    geo::MultiPolygon Poly;
    std::vector<quint32> Border; // codes of the neighbouring areas
    geo::Box box;                // around the outline

    void afterRead(XmlNode node);
};

// One pair of an area's boundary file.
struct CUZK_RUIAN_Boundary {
    static constexpr const char *element = "B";
    static std::span<const Field> fields();

    quint64 Id1 = 0;
    quint64 Id2 = 0;
};
