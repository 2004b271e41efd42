// A parcel as the territorial register describes it.
#pragma once

#include "foundation/geo/wkt.h"

#include <optional>

QString parcelNumber(quint32 kindOfNumbering, quint32 stem, quint32 subdivision);

struct ParcelNumber {
    quint32 stem = 0;
    quint32 subdivision = 0;       // 0 none, or not told
    bool isBuildingParcel = false; // "St. 12"; otherwise it may be one, too
};
// As people write it or copy it from a sheet: "7002/2", "st. 12", "p.č. 12/3  991 m2". Nothing for any other text.
std::optional<ParcelNumber> parcelNumberFromText(const QString &text);

struct CUZK_RUIAN_Parcela {
    static constexpr const char *element = "Parcela";
    static std::span<const Field> fields();

    quint64 Id = 0; // the cadastre's own
    quint32 KU = 0;
    quint32 DRUHC = 0;  // kind of numbering: 1 building parcel ("St.")
    quint32 CIS = 0;    // stem number
    quint32 PODC = 0;   // subdivision, 0 none
    quint32 DRUPOZ = 0; // land kind
    quint32 ZPVYPA = 0; // land use, 0 none
    quint32 VYM = 0;    // m²
    quint64 B_KO = 0;   // the building on it: code of the building object,
    quint64 B_KN = 0;   // and the cadastre's identifier
    quint32 B_MU = 0;   // how many building objects stand on it
    geo::Point Pos;     // definition point
    geo::Polygon Poly;  // empty where the register knows only the definition point or a curved boundary
    bool hasCurves = false;
    // Around the boundary; without one a square of about the parcel's size around its definition point.
    geo::Box box;

    void afterRead(XmlNode node);
    // "St. 45", "1201/5"
    QString number() const { return parcelNumber(DRUHC, CIS, PODC); }
};

// The order of parcels with the same stem number: land and building parcels apart, then by subdivision.
bool CompareParcelaByNumbering(const CUZK_RUIAN_Parcela *a, const CUZK_RUIAN_Parcela *b);
