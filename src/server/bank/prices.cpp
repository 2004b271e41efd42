#include "server/bank/sections.h"
#include "valuation/methodology.h"

using bank::crowns;

static void writeState(XmlNode state, const ConclusionValues &values, const BankSource &source)
{
    XmlNode node = state.add("Ceny");
    if (source.methods().Nakladova) {
        node.add("VecnaHodnota", crowns(values.buildingsCost));
        node.add("ReprodukcniHodnota", crowns(values.buildingsReproduction));
        node.add("ReprodukcniHodnotaProPojisteni", crowns(values.buildingsReproduction));
        node.add("ReprodukcniHodnotaHlavniStavby", crowns(0));
    }
    if (source.usesComparison())
        node.add("PorovnavaciHodnota", crowns(values.comparative));
    if (source.usesIncome())
        node.add("VynosovaHodnota", crowns(values.income));
}

void writePrices(XmlNode document, const BankSource &source)
{
    const bool withFuture = source.valuation.metodika->CenaSB;
    XmlNode node = document.add("Ceny");
    writeState(node.add("StavajiciStav"), source.current, source);
    if (withFuture)
        writeState(node.add("BudouciStav"), source.future, source);
    node.add("ObvyklaCenaStavajici", crowns(source.current.price));
    if (withFuture)
        node.add("ObvyklaCenaBudouci", crowns(source.future.price));
    node.add("ZduvodneniObvyklaCena");
    node.add("ProdejnostNemovitosti", "0");
}
