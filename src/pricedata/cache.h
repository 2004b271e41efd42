// The cache of processed price data, below the KN folder:
//
//     CENY_ZP/CZ0315_Prachatice/Count.txt
//     CENY_ZP/CZ0315_Prachatice/550094_Prachatice/[732630]_2020-10-12_#20[Prachatice].xml
//
// One file for each archive of the office. Its name tells territory, year, months and the number of records, so what
// the cache holds is known without opening anything.
#pragma once

#include "cadastre/registers/places.h"

#include <map>

// Some months of one year in one territory: what an archive is ordered for.
struct PriceMonths {
    quint32 KU = 0, year = 0, firstMonth = 0, lastMonth = 0;
    bool operator==(const PriceMonths &) const = default;
};
// What a name such as "CENY-[732630]_2020-10-12_[Prachatice].zip" tells; none for any other name.
std::optional<PriceMonths> monthsOfArchive(const QString &fileName);

struct CacheFile {
    PriceMonths months;
    quint32 records = 0;
    QString path;

    // Earlier versions kept only the price of a sale's first deed. Such a file has to be made anew from its archive.
    bool lacksPrices() const;
};

// A look into the cache, for one piece of work. It lists each municipality's folder once: that of a city has a thousand
// files, and may lie on another computer.
class CacheListing {
public:
    // The files of a municipality or a territory, in the order of their names.
    const std::vector<CacheFile> &ofMunicipality(const MunicipalityRow &municipality);
    std::vector<CacheFile> ofTerritory(quint32 KU);
    // The territory's first file that covers the month, empty when there is none.
    QString FindCenoveUdajeFile(quint32 KU, quint32 year, quint32 month);

private:
    std::map<quint32, std::vector<CacheFile>> municipalities;
};

// Where the records of an archive belong; empty while the KN folder or the territory is unknown.
QString cacheFilePath(const PriceMonths &months, std::size_t records);

// What some cache files hold together.
struct CacheTotals {
    explicit CacheTotals(std::span<const CacheFile> files);
    // From the first month to the last one, "3/2022" and "5/2023" with the dash between them; empty without files.
    QString period(const QString &dash) const;

    quint32 territories = 0, records = 0;
    std::pair<quint32, quint32> first, last; // year and month
};

// Notes the totals of a district in its "Count.txt" and returns the number of its records.
quint32 WriteOkresCountFile(const DistrictRow &district);
// The same for all districts, whenever the cache has changed.
void writeAllCountFiles();
// The number of records that the district's "Count.txt" tells, 0 without one.
quint32 countedRecords(const DistrictRow &district);
