#include "inspector/saleanalysis.h"

#include "analysis/analyses.h"
#include "analysis/analysiswiring.h"
#include "foundation/user.h"
#include "pricedata/loaded.h"
#include "valuation/methodology.h"
#include "valuation/open/openvaluation.h"

static constexpr const char *caption = "Cenové údaje";

static AnalyzaList Analyzy::*listFor(const KN_CenovyUdaj &sale)
{
    return sale.TypCU == SaleKind::Land ? &Analyzy::PP_P : &Analyzy::PP;
}

bool isInAnalysis(const Analyzy &analyses, const KN_CenovyUdaj &sale)
{
    return (analyses.*listFor(sale)).holds(sale);
}

void OnAddPriceToAnalysis(const PosudekData &valuation, Analyzy &analyses, quint32 index)
{
    if (!valuation.isOpen() || index >= g_CenoveUdaje.records.size())
        return;
    const KN_CenovyUdaj sale = g_CenoveUdaje.records[index]; // the index needn't outlast the question
    if (isInAnalysis(analyses, sale) || !user::confirm("Zařadit vybraný cenový údaj do analýzy ?", caption))
        return;
    if (sale.TypCU == SaleKind::Land && !valuation.metodika->soucasna.Porovnavaci_poz) {
        user::error("Pro analýzu cenových údajů pozemků nejdříve povolte Porovnávací metodu pro parcely.\r\n\r\n"
                    "(Ocenění - Metodika - Porovnávací metoda - Porovnávací parcely - ANO)",
                    caption);
        return;
    }
    if ((analyses.*listFor(sale)).AddCenovyUdaj(sale))
        postAnalysesChanged();
}
