// The country's regions, districts, municipalities with their parts and districts, and cadastral territories, as the
// public registers list them.
#pragma once

#include "foundation/codetable.h"

#include <vector>

struct RegionRow {
    quint32 kod;
    char nazev[24];
    char nuts[8];
};

struct DistrictRow {
    quint32 kod;
    char nazev[32];
    quint32 kraj;
    char nuts[8];
    bool skryty = false; // not offered to people
};

struct MunicipalityRow {
    quint32 kod;
    char nazev[40];
    quint32 okres;
    quint32 typ = 0;      // a code of TYPOBCE_Table; known of cities and military areas only, else 0
    quint32 obyvatel = 0; // 0 when not known
};

struct MunicipalityPartRow {
    quint32 kod;
    char nazev[44];
    quint32 obec;
};

// A city district of the capital or of a statutory city.
struct CityDistrictRow {
    quint32 kod;
    char nazev[40];
    quint32 obec;
};

struct KuRow {
    quint32 kraj;
    quint32 okres; // 0 in the capital: the way to a district leads through the municipality
    quint32 obec;
    quint32 kod;
    char nazev[44];
};

// One register in its own order. A look-up by code or name takes about a microsecond, whatever the length.
template <class Row> class TerritoryTable {
public:
    template <std::size_t Size>
    constexpr explicit TerritoryTable(const Row (&rows)[Size])
        : table(rows)
    {
    }
    std::span<const Row> rows() const { return table; }

    // The first row with that code, or null.
    const Row *find(quint32 kod) const;
    // Empty for a code that isn't listed.
    QString name(quint32 kod) const;

    // The rows of that name in their order; the case of the letters A to Z plays no part.
    std::vector<const Row *> named(const char *nazev) const;
    // The code of the first of them, 0 when there is none.
    quint32 codeOf(const char *nazev) const;

private:
    std::span<const Row> table;
};

extern const TerritoryTable<RegionRow> KRAJ_Table;
// The capital stands here twice: 3100 is hidden, its municipality belongs to 9999.
extern const TerritoryTable<DistrictRow> OKRES_Table;
extern const TerritoryTable<MunicipalityRow> OBEC_Table;
extern const TerritoryTable<MunicipalityPartRow> CASTOBCE_Table;
extern const TerritoryTable<CityDistrictRow> MOMC_Table;
// By region, district, municipality and name.
extern const TerritoryTable<KuRow> KU_Table;

// Kinds of municipality.
constexpr IdText TYPOBCE_Table[] = {
    {1, "Vojenský újezd"}, {2, "Obec"}, {3, "Město"}, {4, "Statutární město"}, {5, "Hlavní město"}, {6, "Městys"},
};
