// What the user has picked last, in whatever view: a loaded sheet, one of its properties, any other parcel, or recorded
// sales. The object inspector and the commands for the selected property read it.
#pragma once

#include "cadastre/registers/ruianparcel.h"
#include "foundation/propertykey.h"
#include "portfolio/solar/summary.h"
#include "pricedata/groups.h"

#include <optional>

class LoadedSheets;

struct SelectedObject {
    PropertyKey property;  // not set: nothing
    PriceGroup prices;     // of the loaded price records; the one that was picked comes first
    QString purchase;      // the proceeding of an acquisition title whose price is known
    quint32 ruianArea = 0; // a cadastral area that was picked outside the sheets, and perhaps a parcel in it
    std::optional<CUZK_RUIAN_Parcela> ruianParcel;
    std::optional<SolarVypocet> solar; // of the building on the solar view

    void Reset() { *this = {}; }
    // Each selects that and nothing else, and the inspector will show it.
    void select(const PropertyKey &key);
    void selectParcel(quint32 KU, const CUZK_RUIAN_Parcela &parcel);
    // The list of price records goes to the first of them.
    void selectPrices(PriceGroup group);
    void selectPurchase(QString proceeding);
    // Leaves the rest selected.
    void addSolar(SolarVypocet summary);

    // Whether both picked the same, whatever has been worked out for it since.
    bool isSameAs(const SelectedObject &other) const;

    // "665061  Kladno,  LV 1520"
    QString sheetHeading() const;
    // The property's own text; empty for a whole sheet.
    QString itemHeading(const LoadedSheets &sheets) const;
    // The indices of the loaded sales that were picked, or of those of the property: ten at most.
    std::vector<quint32> priceRecords() const;
    // The sale behind the acquisition title, or null. Not to be kept.
    const KN_CenovyUdaj *purchaseRecord() const;
};
extern SelectedObject g_Selected;
