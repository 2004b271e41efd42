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
    {1, "Tabulka věřitelé (bez tabulky nemovitostí a bez map)"},
    {2, "Tabulka věřitelé + souhrnná tabulka nemovitosti (bez map)"},
    {3, "Tabulka věřitelé + tabulky nemovitosti po věřitelích (bez map)"},
    {4, "Tabulka věřitelé + tabulky nemovitosti po věřitelích + mapy (pro insolvence)"},
};
const CodeTable ZastavyNastaveni::print_modeTable = printMode;
