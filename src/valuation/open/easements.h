// What the sheets and the register tell of the access to the valued properties of a territory: the land next to them,
// and their rights of way over that of others.
#pragma once

#include "cadastre/registers/ruianparcel.h"
#include "valuation/open/loadedsheets.h"

#include <unordered_map>

// Keeps the parcels that have a corner in common with the land of a valued property and aren't valued themselves; none
// while the territory's register isn't loaded.
void KeepParcelsAdjacentToSubject(const LoadedSheets &sheets, quint32 KU, std::vector<CUZK_RUIAN_Parcela> &parcels);

struct AccessEasements {
    struct Burdened {
        CUZK_RUIAN_Parcela parcel;
        QString line; // "Věcné břemeno chůze  V-435/2010-306"
    };
    std::vector<Burdened> parcels; // each once, as far as the loaded registers know them
    QString text;                  // all easements in words
};
// The rights of way in favour of the valued properties, with the parcels that they burden.
AccessEasements CollectAccessEasements(const LoadedSheets &sheets, quint32 KU);
// For each parcel that rights of way in favour of valued properties burden, in whichever territory, a line for each right.
std::unordered_map<quint64, QStringList> easementLines(const LoadedSheets &sheets);
// The same rights in words, each after the proceeding of its first deed. The last words stand before the burdened parcels.
QString FormatAccessEasements(const LoadedSheets &sheets, quint32 KU, const QString &burdens = " Povinnost: k ");
