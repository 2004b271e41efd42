#include "inspector/saleanalysis.h"

#include "analysis/analyses.h"
#include "analysis/analysiswiring.h"
#include "foundation/user.h"
#include "pricedata/loaded.h"
#include "valuation/open/openvaluation.h"

static constexpr const char *caption = "Cenové údaje";

static AnalyzaList &listFor(const KN_CenovyUdaj &sale)
{
    return sale.TypCU == SaleKind::Land ? g_Analyzy.PP_P : g_Analyzy.PP;
}

bool isInAnalysis(const KN_CenovyUdaj &sale)
{
    return listFor(sale).holds(sale);
}

void OnAddPriceToAnalysis(quint32 index)
{
    if (!g_Posudek.isOpen() || index >= g_CenoveUdaje.records.size())
        return;
    const KN_CenovyUdaj sale = g_CenoveUdaje.records[index]; // the index needn't outlast the question
    if (isInAnalysis(sale) || !user::confirm("Zařadit vybraný cenový údaj do analýzy ?", caption))
        return;
    if (sale.TypCU == SaleKind::Land && !g_Posudek.metodika.soucasna.Porovnavaci_poz) {
        user::error("Pro analýzu cenových údajů pozemků nejdříve povolte Porovnávací metodu pro parcely.\r\n\r\n"
                    "(Ocenění - Metodika - Porovnávací metoda - Porovnávací parcely - ANO)",
                    caption);
        return;
    }
    if (listFor(sale).AddCenovyUdaj(sale))
        postAnalysesChanged();
}
