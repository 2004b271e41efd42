// The pages of the inspector. Each adds its groups to the list; what several of them show stands in blocks.h.
//
// Rows keep texts, and their actions keys and ids: what a page was built from may be gone before the next click.
#pragma once

#include "valuation/open/loadedsheet.h"

class PropertyList;
struct CUZK_RUIAN_Parcela;
struct KN_CenovyUdaj;
struct SolarVypocet;

// ---- a loaded sheet with its owners, and its properties

void ShowSheet(PropertyList &list, const LV_Item &sheet);
void ShowParcela(PropertyList &list, const KN_Parcela_Ex &parcel, const LV_Item &sheet);
void ShowParcelaZE(PropertyList &list, const KN_Parcela_PZE &parcel, const LV_Item &sheet);
void ShowStavba(PropertyList &list, const KN_Stavba_Ex &building, const LV_Item &sheet);
void ShowUnit(PropertyList &list, const KN_Jednotka &unit, const LV_Item &sheet);
void ShowBuildingRight(PropertyList &list, const KN_PS &right, const LV_Item &sheet);

// ---- what was picked on the map outside the sheets

void ShowRuianParcel(PropertyList &list, quint32 KU, const CUZK_RUIAN_Parcela &parcel);
// For a place whose parcel isn't known.
void ShowRuianArea(PropertyList &list, quint32 KU);

// ---- recorded sales

// The loaded ones with these indices, which can be taken into an analysis.
void ShowPriceGroup(PropertyList &list, const std::vector<quint32> &records);
// One that needn't be loaded.
void ShowPurchase(PropertyList &list, const KN_CenovyUdaj &record);

// ---- the panels of a building

constexpr const char *solarCaption = "FVE";
void ShowSolar(PropertyList &list, const SolarVypocet &summary);
