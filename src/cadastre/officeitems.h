// Properties as the cadastral office's XML files describe them. Each function reads one element into a new record.
// The territory is that of the sheet; it decides where a part of municipality is looked for.
#pragma once

#include "cadastre/items.h"

// <parcela>, <stavba>, <jednotka> and <pravo_stavby> identify a property wherever the office names it.
void readParcelIdentity(XmlNode parcela, KN_ParcelaBase &parcel);
void readBuildingIdentity(XmlNode stavba, quint32 territory, KN_StavbaBase &building);
void readBuildingIdentity(XmlNode stavba, quint32 territory, KN_Stavba_JPV &building);
void readUnitIdentity(XmlNode jednotka, quint32 territory, KN_JednotkaJPV &unit);
void readBuildingRightIdentity(XmlNode pravo_stavby, KN_PSBase &right);

// The properties of an extract: <PARCELA>, <BUDOVA>, <JEDNOTKA>, <PRAVO_STAVBY> and <PARCELA_ZE>.
void readExtractParcel(XmlNode PARCELA, quint32 territory, KN_Parcela_Ex &parcel);
void readExtractBuilding(XmlNode BUDOVA, quint32 territory, KN_Stavba_Ex &building);
void readExtractUnit(XmlNode JEDNOTKA, quint32 territory, KN_Jednotka &unit);
void readExtractBuildingRight(XmlNode PRAVO_STAVBY, quint32 territory, KN_PS &right);
void readExtractParcelZE(XmlNode PARCELA_ZE, KN_Parcela_PZE &parcel);

// The properties of an overview, with short names in place of long ones: <PARCELA_KN>, <STAVBA> and <JEDNOTKA>.
void readOverviewParcel(XmlNode PARCELA_KN, quint32 territory, KN_Parcela_Ex &parcel);
void readOverviewBuilding(XmlNode STAVBA, quint32 territory, KN_Stavba_Ex &building);
void readOverviewUnit(XmlNode JEDNOTKA, quint32 territory, KN_Jednotka &unit);
