// A building as the territorial register describes it.
#pragma once

#include "foundation/geo/wkt.h"

struct CUZK_RUIAN_Stavba {
    static constexpr const char *element = "Stavba";
    static std::span<const Field> fields();
    static constexpr std::size_t maxHouseNumbers = 60;

    quint64 Id = 0; // code of the building object
    std::vector<quint32> CislaDomovni;
    quint64 IdParc = 0;    // the parcel on which it stands
    quint32 Typ = 0;       // a code of TYPBUD_Table
    quint32 Vyuziti = 0;   // use
    quint32 CastObce = 0;  // part of municipality
    quint32 Momc = 0;      // city district
    quint64 IsKnId = 0;    // the cadastre's identifier; several building objects may share it
    quint64 ISPIRE_Id = 0; // the INSPIRE identifier
    DateDMY Dokonceni;     // completion
    quint32 Konst = 0;     // kind of construction
    quint32 Bytu = 0;      // flats
    quint32 Podlazi = 0;   // storeys
    quint32 PPlocha = 0;   // floor area in m²
    quint32 Kanal = 0;     // connections: sewer,
    quint32 Plyn = 0;      // gas
    quint32 Voda = 0;      // and water
    quint32 Vytah = 0;     // lift
    quint32 Vytapnei = 0;  // heating
    quint32 ZPlocha = 0;   // built-up area in m², 0 not given
    quint32 ObProstor = 0; // enclosed volume in m³
    geo::Point Pos;        // definition point
    geo::MultiPolygon Poly;
    bool hasCurves = false; // the register has a curved outline, and Poly is empty
    // Around the outline; without one a square of about the building's size around its definition point.
    geo::Box box;

    quint32 AMKod = 0; // address point, 0 none
    quint32 UlKod = 0; // street, 0 when the address has none
    Text<50> Ulice;
    quint32 CO = 0; // orientation number, 0 none, and its letter
    Text<2> COP;
    quint32 PSC = 0;

    // "12, 14"
    QString houseNumbers() const;
    // "č.p. 12, 14"
    QString FormatNumbers() const;
    // "Husova 123/5a, Staré Město", without a street "Staré Město 123/5a"
    QString FormatLabel() const;
    // Measured from the outline, in m²; 0 without one.
    quint32 ComputeBuiltUpArea() const;
    // The recorded built-up area, or else the measured one.
    quint32 builtUpArea() const { return ZPlocha ? ZPlocha : ComputeBuiltUpArea(); }

    // The same building as the entrance with that house number has it. Orientation number and address point are those of
    // its first number alone.
    CUZK_RUIAN_Stavba atHouseNumber(quint32 number) const;

    void afterRead(XmlNode node);
};

// The order of buildings with the same house number.
bool CompareStavbaByTyp(const CUZK_RUIAN_Stavba *a, const CUZK_RUIAN_Stavba *b);
