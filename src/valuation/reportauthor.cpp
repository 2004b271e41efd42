#include "valuation/reportauthor.h"

std::span<const Field> ReportAuthor::fields()
{
    static constexpr Field table[] = {
        field<&ReportAuthor::identity>("Zpracovatel"),
        field<&ReportAuthor::atBank>("CS"),
        inMemory<&ReportAuthor::isAnother>(),
        inMemory<&ReportAuthor::names>(),
    };
    return table;
}

const Objednatel *ReportAuthor::chosenValuer() const
{
    return !identity.isNaturalPerson() && atBank.Odhadce_enable ? &atBank.Odhadce : nullptr;
}
