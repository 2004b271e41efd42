// The rows and groups that several pages of the inspector show.
#pragma once

#include "toolkit/grid/propertylist.h"
#include "valuation/open/loadedsheet.h"

// ---- texts and rows (rows.cpp)

// "665061  Kladno"
QString territoryText(quint32 KU);

// A row that its own name describes.
Property addNamed(PropertyGroup &group, const QString &name, const QString &value);
// A row with the text, unless the number or code that it stands for is 0.
void addKnown(PropertyGroup &group, const QString &name, double number, const QString &text);
Property addTerritory(PropertyGroup &group, quint32 KU);
// The municipality, and its district and region as far as they are listed.
std::vector<Property> addMunicipality(PropertyGroup &group, quint32 obec);
Property addParcelNumber(PropertyGroup &group, const QString &number);
Property addArea(PropertyGroup &group, quint32 squareMetres);
// Kind, use and area.
void addLand(PropertyGroup &group, quint32 DRUPOZ, quint32 ZPVYPA, quint32 squareMetres);
void addIdKN(PropertyGroup &group, quint64 IdKN);

// ---- what the page of each property begins and ends with (sheetpage.cpp, valuationgroups.cpp)

void AddSheetGroup(PropertyList &list, const LV_Item &sheet, bool outsideSubject);
// The values of the property's card, if it has one.
void AddValuationGroup(PropertyList &list, quint32 KU, quint64 IdKN);
// The relations of all sheets that concern the valuation and name the property.
void AddLegalRelationsGroup(PropertyList &list, PropertyKind kind, quint64 IdKN);

// ---- what the territorial register says of a sheet's property (ruianpages.cpp)

// Why it can't be drawn as it is, if so.
void AddParcelaRuianStatus(PropertyGroup parent, RuianMatch match);
void AddStavbaRuianStatus(PropertyList &list, RuianMatch match);
// The register's values that differ from the sheet's.
void AddParcelaRuianDiff(PropertyList &list, const KN_ParcelaBase &parcel, quint32 KU);
// The building objects of one building of the cadastre; false when the register has none.
bool addRuianBuildings(PropertyList &list, quint32 KU, quint64 IdKN);
// The same, or why there are none.
void AddRuianStavby(PropertyList &list, quint32 KU, quint64 IdKN);
// Below all that: where the register's data of the area could come from, when they are missing for want of a server.
void addMissingServer(PropertyList &list, quint32 KU);
