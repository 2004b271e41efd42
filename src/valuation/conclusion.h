// What a valuation says at its end: strengths, purchase price and marketability.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

struct Zaver {
    static constexpr const char *element = "Zaver";
    static std::span<const Field> fields();

    static const CodeTable kupni_dokladTable, prodejnostTable;

    Text<4000> komentar;
    Text<2000> silne_stranky;
    Text<2000> slabe_stranky;
    quint32 kupni_enable = 0;
    double kupni_cena = 0;
    quint32 kupni_doklad_kod = 0;
    Text<80> kupni_doklad_txt;
    Text<20> kupni_ze_dne;
    Text<1000> kupni_vyhodnoceni;
    quint32 prodejnost_kod = 0;
    Text<80> prodejnost_txt;

    bool changed = false;
};
