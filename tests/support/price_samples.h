// Invented sales for tests and benchmarks: archives in the form of the cadastral office, and processed records.
#pragma once

#include "foundation/folders.h"
#include "pricedata/cache.h"
#include "pricedata/pricerecord.h"

#include <QTemporaryDir>

// An empty KN folder and cache of the register for as long as it lives, with nothing selected or loaded.
class PriceFolders {
public:
    PriceFolders();
    ~PriceFolders();

    const QTemporaryDir root;

private:
    Folders before;
};

// ---- as the office writes them

struct OfficeProperty {
    QString typ; // "PAR", "BUD", "JED", "PS"
    quint64 id;
    quint32 KU;
    QString text, popis;
    QString pos = "1156792.02 789613.68"; // in Prachatice; none when empty
};

struct OfficeSale {
    int number; // of the proceeding, from which its ids are made: 12 in 2020 is "V-12/2020-306"
    QDate date;
    QString cena;
    std::vector<OfficeProperty> properties;
    QString mena = "CZK";
    QString listinaTyp = "Smlouva kupní";
    QStringList furtherDeeds = {}; // what they state as their prices
};

// The document of one month, with those of the sales that fall into it.
QByteArray officeMonth(quint32 KU, int year, int month, const std::vector<OfficeSale> &sales);
// Writes names and contents unpacked, so that a test can find and damage them.
void writeZip(const QString &path, const QList<std::pair<QString, QByteArray>> &entries,
              const char *password = nullptr);
// Puts an archive of those months into the KN folder and returns its path.
QString writePriceArchive(const PriceMonths &months, const std::vector<OfficeSale> &sales);

// ---- processed

// Flats, houses with gardens, garages and land, with texts and outlines as long as real ones. Always the same ones.
KN_CenoveUdaje inventedSales(const PriceMonths &months, int count);
// Puts so many of them into the cache, and into their district's count.
void cacheInventedSales(const PriceMonths &months, int count);
