// One comparable of an analysis: an advertised, sold or leased property, and how its price is brought to the valued one.
#pragma once

#include "datacard/areas/categories.h"
#include "pricedata/pricerecord.h"
#include "valuation/comparables.h"

// Codes of PorovnavaciDB::typ.
namespace ListingType {
enum : quint32 { Unknown, Sale, Rent };
}
// Codes of PorovnavaciDB::vyber_cena.
namespace EnteredPrice {
enum : quint32 { Total, PerUnit };
}

// A record that has a file of its own only in the analyses.
template <Record R> struct Filed : R {
    bool changed = false;
};

// Between the nearest points of two boxes, 0 when they overlap.
double gapBetween(const geo::Box &a, const geo::Box &b);

// Where some things lie on the map. The box is empty when none of them has a place.
struct Whereabouts {
    geo::Box box;
    int leftOut = 0; // so many lie too far away, and aren't in the box
};

struct Coefficient;

struct AnalyzaItem {
    PorovnavaciDB db;
    PorovnavaciUpr upr;
    Filed<KN_CenovyUdaj> cu; // the recorded sale that it was made from
    quint32 number = 0;      // within its analysis; 0 while it is switched off

    const QUuid &id() const { return db.ID; }
    bool isActive() const { return !upr.disabled; }
    // One that lacks its area or its price has none, and stays out of the statistics.
    bool hasUnitPrice() const { return upr.cena_m2 != 0; }
    // The coefficient whose value is missing, so that there is no unit price; null for none.
    const Coefficient *emptiedCoefficient() const;
    bool hasPriceRecord() const { return cu.Rizeni_id != 0; }
    // Whether its area was worked out from the sold unit's share, which is told beside it.
    bool hasEstimatedArea() const;

    // Works out the price that wasn't entered, the total coefficient and the adjusted unit price. Nothing is rounded.
    void ComputeAdjusted();

    // The properties of a sale within the radius around its main one; else the area or the surroundings of its position.
    static constexpr double usualRadius = 1000;
    Whereabouts GetBox(double radius = usualRadius) const;
    // Where its mark stands on a map; none when that isn't known.
    std::optional<geo::Point> position() const;
};

void setCategory(PorovnavaciDB &db, const Kategorie &kategorie);
// The same for one that has its area: square metres are no number of pieces. They become one piece, and back nothing.
void changeCategory(PorovnavaciDB &db, const Kategorie &kategorie);
// Whether it prices land, and not rooms.
bool isLandCategory(quint32 code);
// What categories are sorted by: the built-in ones come before the cadastre's kinds of land.
quint32 categoryOrder(quint32 code);

// Where an advert places it on the map; none without a position.
std::optional<geo::Point> positionOf(const PorovnavaciDB &db);
// Region, district, municipality with its part and territory, a line each. Empty for an unknown municipality.
QString FormatLocation(const PorovnavaciDB &db, bool withPosition);

// K1 to K7. A coefficient counts only while it has a reason.
struct Coefficient {
    const char *name;
    double PorovnavaciUpr::*value;
    Text<300> PorovnavaciUpr::*reason;

    bool counts(const PorovnavaciUpr &upr) const { return !(upr.*reason).isEmpty(); }
};
extern const std::array<Coefficient, 7> coefficients;
