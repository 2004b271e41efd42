// The parts of a parcel that have prices of their own, as both the full chapter and the short list print them.
#pragma once

#include "datacard/card.h"
#include "reports/property/calculation.h"
#include "valuation/comparables.h"

namespace propertyreport {

struct LandPart {
    QString name;
    quint32 area = 0;
    quint32 pieces = 0;
    AreaUnit pricedBy = AreaUnit::SquareMetres;
    double price = 0, value = 0;
    QString source; // of a comparative price

    // "300 m² × 1 450 Kč/m²"
    QString formula() const;
};

std::vector<LandPart> costParts(const DKarta_NakladovaP &land);
std::vector<LandPart> comparedParts(const DKarta_PorovnavaciP &land, const AnalyzaVyhodnoceni &market);

// Names a property that lacks prices, or has some that the analysis has lost.
void logMissingPrices(Report &report, const std::vector<LandPart> &parts, const QString &name);

// A row for each part.
void addParts(Calculation &steps, const std::vector<LandPart> &parts);
// The value of a parcel from its parts; an undivided one takes a single row.
Table landValue(const QString &label, const std::vector<LandPart> &parts, double averagePrice, double value);

} // namespace propertyreport
