// How the pledges of a valuation are printed.
#pragma once

#include "foundation/codetable.h"
#include "foundation/record.h"

struct ZastavyNastaveni {
    static constexpr const char *element = "Zastavy";
    static std::span<const Field> fields();

    static const CodeTable print_modeTable;

    quint32 print_mode = 1;
    quint32 nezajistene = 0; // list the properties without a pledge too

    bool changed = false;
};
