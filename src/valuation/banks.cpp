#include "valuation/banks.h"

Banky_Cfg g_BankyCfg;

std::span<const Field> Banka_CS::fields()
{
    static constexpr Field table[] = {
        field<&Banka_CS::PredmetKod>("PredmetKod"),
        field<&Banka_CS::PredmetText>("PredmetText"),
        inMemory<&Banka_CS::changed>(),
    };
    return table;
}

std::span<const Field> Banka_CS_Cfg::fields()
{
    static constexpr Field table[] = {
        field<&Banka_CS_Cfg::enable>("enable"),
        field<&Banka_CS_Cfg::ID>("ID"),
        field<&Banka_CS_Cfg::Odhadce_enable>("Odhadce_enable"),
        field<&Banka_CS_Cfg::Odhadce>("Odhadce"),
    };
    return table;
}

std::span<const Field> Banka_FIO_Cfg::fields()
{
    static constexpr Field table[] = {field<&Banka_FIO_Cfg::enable>("enable")};
    return table;
}

std::span<const Field> Banky_Cfg::fields()
{
    static constexpr Field table[] = {
        field<&Banky_Cfg::CS>("CS"),
        field<&Banky_Cfg::FIO>("FIO"),
        inMemory<&Banky_Cfg::changed>(),
        inMemory<&Banky_Cfg::path>(),
    };
    return table;
}
