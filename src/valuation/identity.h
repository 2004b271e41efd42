#pragma once

#include "foundation/record.h"

// What identifies a valuation; the name of its folder is made of it.
struct PosudekBase {
    static constexpr const char *element = "Popis";
    static std::span<const Field> fields();

    quint64 id = 0; // seconds since 1970 at which the valuation was created
    quint32 cislo1 = 0;
    quint32 cislo2 = 0;
    quint32 rok = 0;
    Text<64> nazev;
};
