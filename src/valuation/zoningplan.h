// What the zoning plan says of the valued land.
#pragma once

#include "foundation/record.h"

struct UzemniPlan {
    static constexpr const char *element = "UzemniPlan";
    static std::span<const Field> fields();

    bool enable = false;
    Text<14> schvalen;
    Text<200> zdroj;
    Text<100> druh_uzemi;
    Text<4000> regulativ;
    Text<4000> dalsi_info;

    bool changed = false;
};
