#include "valuation/zoningplan.h"

std::span<const Field> UzemniPlan::fields()
{
    static constexpr Field table[] = {
        field<&UzemniPlan::enable>("enable"),       field<&UzemniPlan::schvalen>("schvalen"),
        field<&UzemniPlan::zdroj>("zdroj"),         field<&UzemniPlan::druh_uzemi>("druh_uzemi"),
        field<&UzemniPlan::regulativ>("regulativ"), field<&UzemniPlan::dalsi_info>("dalsi_info"),
        inMemory<&UzemniPlan::changed>(),
    };
    return table;
}
