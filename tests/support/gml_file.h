// Writes GML files as an analysis of roofs delivers them.
#pragma once

#include "foundation/geo/geometry.h"

#include <QByteArray>

class GmlFile {
public:
    GmlFile &roof(quint64 building, quint64 parcel, const geo::Polygon &outline, const char *azimuth = "180");
    GmlFile &panels(quint64 building, quint64 parcel, const std::vector<geo::Polygon> &outlines);
    // A feature of any content.
    GmlFile &feature(const QByteArray &xml);

    QByteArray bytes() const;

private:
    QByteArray features;
};

// Counter-clockwise from its south-western corner, as GML has it.
geo::Polygon rectangle(const geo::Point &corner, double width, double height);
