#include "valuation/reportauthor.h"

std::span<const Field> ReportAuthor::fields()
{
    static constexpr Field table[] = {
        field<&ReportAuthor::identity>("Zpracovatel"),
        field<&ReportAuthor::atBank>("CS"),
        inMemory<&ReportAuthor::isAnother>(),
    };
    return table;
}
