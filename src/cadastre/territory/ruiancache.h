// The folder in which the data server's files are kept from one run of the program to the next.
#pragma once

#include <QReadWriteLock>
#include <QString>

#include <set>

// Each cadastral area has one file of each kind, all from the same issue of the data.
enum class RuianFile { Outline, Buildings, Boundaries, Parcels };
constexpr RuianFile allRuianFiles[] = {RuianFile::Outline, RuianFile::Buildings, RuianFile::Boundaries,
                                       RuianFile::Parcels};
// Such as "600016_parcely.xml".
QString ruianFileName(quint32 KOD, RuianFile file);
// The outlines of all areas.
constexpr const char *ruianIndexName = "KU_Poly.xml";
// While an area is being downloaded, its files lie in a folder of its own whose name begins so.
constexpr const char *ruianArrivals = "ruian-arriving-";

// What reads an area's files holds this for reading, what replaces or deletes them for writing, so that nobody sees
// files of two issues.
QReadWriteLock &ruianCacheLock();

struct RuianCacheScan {
    quint64 bytes = 0;       // all files of the cache
    std::set<quint32> areas; // codes
};
RuianCacheScan scanRuianCache(const QString &folder);

// Remembers that the area was needed now.
void markRuianAreaUsed(const QString &folder, quint32 KOD);
void deleteRuianArea(const QString &folder, quint32 KOD);

// Deletes the areas that have been unused, or in the cache, for more than so many days; 0 days: all of them.
enum class RuianAge { SinceDownload = 0, SinceLastUse = 1 };
void PurgeRuianCache(const QString &folder, RuianAge age, int days);
