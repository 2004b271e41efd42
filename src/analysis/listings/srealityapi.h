// Adverts of Sreality, as its JSON interfaces give them. There are two: the newer one is asked when the older one no
// longer knows an advert.
#pragma once

#include "analysis/listings/listing.h"

#include <atomic>

class QJsonObject;

// An advert in the portal's own terms.
struct Inzerat {
    enum Kind { Flat = 1, House, Land, Commercial, Other };

    quint64 hashId = 0;
    int kind = 0, subKind = 0, offer = 0;
    QString locality, name, description;
    double price = 0;
    double latitude = 0, longitude = 0;
    double south = 0, west = 0, north = 0, east = 0; // when only its surroundings are told
    QString energyClass, energyDecree;               // the class is a letter
    QStringList pictures;
    double usableArea = 0, totalArea = 0, landArea = 0, builtUpArea = 0;

    // From an answer of the older interface and of the newer one. What is missing stays empty.
    static Inzerat ReadJson(const QJsonObject &answer);
    static Inzerat readNewerJson(const QJsonObject &answer);

    Listing toListing(const QString &address) const;
};

// Asks for the advert of that page and waits for it. None when that fails; error tells people why.
std::optional<Listing> LoadFromSrealityApi(const QString &address, const std::atomic<int> &stop, QString *error);
