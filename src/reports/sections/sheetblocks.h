// What a report tells of an ownership sheet, both for all that is valued on it and for one property. Each block comes
// under a label of its own; the caller looks at the switches, but for those of the maps. No block prints a birth number.
#pragma once

#include "map/tiles/mapcanvas.h"
#include "reports/report.h"
#include "valuation/methodology.h"
#include "valuation/open/loadedsheet.h"

// "LV 15, k. ú. Benice"
QString sheetTitle(quint32 KU, quint32 LV);
inline QString sheetTitle(const KN_LV &sheet)
{
    return sheetTitle(sheet.KU_Kod, sheet.LV_Cislo);
}

// The valued properties, each with its kind, use and area.
void writeValuedItems(Report &report, const LV_Item &sheet);

// With their shares: all of them, or only the valued ones if any are set.
void writeOwners(Report &report, const LV_Item &sheet, bool all);

// The rights, notices, acquisition titles and protections that concern what is valued.
void writeRights(Report &report, const LV_Item &sheet);
// Those that concern one property, without the titles.
void writeRights(Report &report, const LV_Item &sheet, const PropertyPointer &property);

// Says so where they aren't known, which would otherwise read as "none"; empty for an extract.
QString unknownRelations(const LV_Item &sheet);

// The maps that the options LV_… ask for, and those of NEM_… for one property.
void writeMaps(Report &report, const LV_Item &sheet, const PM_PredmetExport &options);
void writeMaps(Report &report, const LV_Item &sheet, const PropertyPointer &property, const PM_PredmetExport &options);

// Each as wide as the text, or two abreast.
void writeMaps(Report &report, const QList<Figure> &maps, PrintedWidth width);

// Of agricultural land: "III."
QString protectionClass(quint32 ZPF);

// What a caption calls a base map: "Ortofoto".
QString layerTitle(MapLayer base);

// The cadastre's free texts name people now and then as "Jan Novák, r.č. 650230/1234".
QString withoutBirthNumbers(QString text);
