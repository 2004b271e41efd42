// What names a property and tells where it is: the cadastre's facts, the appraiser's words, maps and photographs.
#pragma once

#include "datacard/card.h"
#include "reports/report.h"

namespace propertyreport {

// The beginning of its chapter. The card may be null.
void writeIdentification(Report &report, const LV_Item &sheet, const PropertyPointer &property, const DKartaBase *card,
                         const PM_PredmetExport &options);
// The facts of place that all properties of a sheet share.
Facts placeFacts(const LV_Item &sheet, const PM_PredmetExport &options);

QString descriptionOf(const DKartaBase &card);
QList<Figure> photosOf(const PosudekData &valuation, quint64 IdKN);

} // namespace propertyreport
