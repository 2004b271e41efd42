// Price records as Excel workbooks. A sale without a certain price has no row in them.
#pragma once

#include "pricedata/pricerecord.h"

// The sales of bare land among the records of those indices, in their order. False when the template can't be read or
// the workbook can't be written; error tells why.
bool ExportLandPrices(const KN_CenoveUdaje &sales, std::span<const quint32> indices, quint32 landKind,
                      const QString &path, QString *error);
// Only purchase contracts of one flat or studio, of garages or of rooms have a row.
bool ExportUnits(const KN_CenoveUdaje &sales, std::span<const quint32> indices, const QString &path, QString *error);

// The commands: they ask, write the shown records into the user's documents and tell the outcome. The result is the
// workbook that should now be opened, or empty.
QString OnExportLandPrices(quint32 landKind);
QString OnExportUnits();
