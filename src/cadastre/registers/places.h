// How districts, municipalities and territories belong together, and how people find them.
#pragma once

#include "cadastre/registers/territorytables.h"

#include <optional>

// A territory with the municipality and district to which it belongs.
struct TerritoryPlace {
    const KuRow *territory;
    const MunicipalityRow *municipality;
    const DistrictRow *district;
};
// None when the registers lack one of the three.
std::optional<TerritoryPlace> placeOfTerritory(quint32 KU);

// In the register's order.
std::vector<const KuRow *> territoriesOf(const MunicipalityRow &municipality);
std::vector<const MunicipalityPartRow *> partsOf(const MunicipalityRow &municipality);

// What a person has typed into a search field: a code, three or more letters of a name, or a whole shorter one. Letter
// case plays no part. For OBEC_Table, KU_Table and CASTOBCE_Table.
template <class Row> std::vector<const Row *> searchPlaces(const TerritoryTable<Row> &table, const QString &typed);

// "Prachatice  [732630]"
QString nameWithCode(const QString &name, quint32 code);
