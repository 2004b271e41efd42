// Blocks of farmland from the public register of agricultural land.
#pragma once

#include "foundation/geo/wkt.h"

// The farmer who uses a block.
struct LPIS_Uzivatel {
    static constexpr const char *element = "ns2:UZIVATEL";
    static std::span<const Field> fields();

    quint64 IDUZIVATELE = 0;
    Text<150> OBCHODNIJMENO;
};

// One block, read from the register's own files with ReadXml.
struct LPIS_DPB {
    static constexpr const char *element = "LPIS_DPB";
    static std::span<const Field> fields();

    quint64 IDDPB = 0;
    Text<10> CTVEREC; // map square
    Text<12> ZKOD;    // short code within it
    double VYMERA = 0;
    double VYMERAOPV = 0;
    Text<2> KULTURA; // letter, code and name of what is grown
    quint32 KULTURAID = 0;
    Text<60> KULTURANAZEV;
    LPIS_Uzivatel UZIVATEL;
    geo::Polygon Poly;
    geo::Box box;

    void afterRead(XmlNode node);
};
