#include "valuation/open/titleprices.h"

#include "pricedata/purchaseprices.h"
#include "valuation/open/loadjob.h"

static KN_CenoveUdaje found;

const KN_CenoveUdaje &titlePrices()
{
    return found;
}

static void FindTitlePriceRecords(LoadRun &run)
{
    run.log("\r\nHledání cenových údajů pro nabývací tituly ...\r\n");
    PurchasePriceSearch search;
    for (const auto &sheet : run.sheets.items)
        search.FindTitlePriceRecords(sheet->KU_Kod, sheet->CastE);
    run.handOver([&search](PosudekData &) { found = std::move(search.found); });
}

void addTitlePriceSteps()
{
    loadSteps().add(250, "purchase prices", FindTitlePriceRecords);
    valuationSteps().closing.add(250, "purchase prices", [](PosudekData &) { found = {}; });
}
