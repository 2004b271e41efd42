#include "valuation/useridentity.h"

UserIdentity g_UserIdentity;

std::span<const Field> ContactPerson::fields()
{
    static constexpr Field table[] = {
        field<&ContactPerson::jmeno>("jmeno"),
        field<&ContactPerson::prijmeni>("prijmeni"),
        field<&ContactPerson::titulPredJmenem>("titulPredJmenem"),
        field<&ContactPerson::titulZaJmenem>("titulZaJmenem"),
    };
    return table;
}

std::span<const Field> UserIdentity::fields()
{
    static constexpr Field table[] = {
        inherits<UserIdentity, Objednatel>(),
        field<&UserIdentity::kontakt>("Kontakt"),
        inMemory<&UserIdentity::changed>(),
        inMemory<&UserIdentity::path>(),
    };
    return table;
}
