#include "valuation/identity.h"

std::span<const Field> PosudekBase::fields()
{
    static constexpr Field table[] = {
        field<&PosudekBase::id>("id"),   field<&PosudekBase::cislo1>("cislo1"), field<&PosudekBase::cislo2>("cislo2"),
        field<&PosudekBase::rok>("rok"), field<&PosudekBase::nazev>("nazev"),
    };
    return table;
}
