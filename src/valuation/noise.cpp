#include "valuation/noise.h"

std::span<const Field> Hluk::fields()
{
    static constexpr Field table[] = {
        field<&Hluk::Enable>("Enable"),         field<&Hluk::Ldvn>("Ldvn"),
        field<&Hluk::Ldvn_txt>("Ldvn_txt"),     field<&Hluk::Prohlidka>("Prohlidka"),
        field<&Hluk::Mapa_Okoli>("Mapa_Okoli"), inMemory<&Hluk::changed>(),
    };
    return table;
}

static constexpr IdText levels[] = {
    {0, "bez zátěže"}, {50, "50-55"}, {55, "55-60"}, {60, "60-65"}, {65, "65-70"}, {70, "70-75"}, {75, ">75"},
};
const CodeTable Hluk::LdvnTable = levels;
