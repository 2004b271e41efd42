// The noise to which the valued property is exposed.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

struct Hluk {
    static constexpr const char *element = "Hluk";
    static std::span<const Field> fields();

    static const CodeTable LdvnTable;

    quint32 Enable = 0;
    quint32 Ldvn = 0; // decibels
    Text<10> Ldvn_txt;
    Text<1000> Prohlidka;
    quint32 Mapa_Okoli = 100; // metres around on the map; 0 no map

    bool changed = false;
};
