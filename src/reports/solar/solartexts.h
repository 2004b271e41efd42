// What the report and the workbook both say of a building. None of it holds a birth number.
#pragma once

#include <QStringList>

struct CUZK_RUIAN_Stavba;
struct KN_LV_Ex;
struct Solar_DORN;
struct Solar_Nem;
struct SolarVypocet;

QStringList clientNames(const Solar_DORN &client);
QStringList ownerNames(const KN_LV_Ex &sheet);
// "Husova 12, 58856 Telč"; of a block of flats all entrances: "Husova 12/3, 14/5, Krátká 1, 58856 Telč"
QString addressLine(const Solar_Nem &record, const CUZK_RUIAN_Stavba &building);

// A roof that was rejected, or has no panels, has neither a yield nor a price.
bool hasCalculation(const Solar_Nem &record, const SolarVypocet &summary);
