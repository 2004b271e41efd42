// Reads the GML files in which an analysis of roofs delivers its results: one feature for each surface of a roof, and
// one for each group of panels.
#pragma once

#include "portfolio/solar/solarrecord.h"

#include <QStringList>

struct SolarGml {
    QString refusal; // why the file can't be used; empty when it was read
    // In the order in which they first appear. Only Ruian_s, IdKn_p, roofs and panels are filled.
    std::vector<Solar_Nem> buildings;
    QStringList skipped; // each feature or outline that was left out, with the reason
};

SolarGml ReadSolarGml(const QString &path);
