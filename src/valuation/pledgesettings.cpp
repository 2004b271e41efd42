#include "valuation/pledgesettings.h"

std::span<const Field> ZastavyNastaveni::fields()
{
    static constexpr Field table[] = {
        field<&ZastavyNastaveni::print_mode>("print_mode"),
        field<&ZastavyNastaveni::nezajistene>("nezajistene"),
        inMemory<&ZastavyNastaveni::changed>(),
    };
    return table;
}

static constexpr IdText printMode[] = {
    {0, "NETISKNOUT"},
    {1, "Tabulka věřitelů (bez tabulky nemovitostí a bez map)"},
    {2, "Tabulka věřitelů + souhrnná tabulka nemovitostí (bez map)"},
    {3, "Tabulka věřitelů + tabulky nemovitostí po věřitelích (bez map)"},
    {4, "Tabulka věřitelů + tabulky nemovitostí po věřitelích + mapy (pro insolvence)"},
};
const CodeTable ZastavyNastaveni::print_modeTable = printMode;
