#include "server/bank/sections.h"

using bank::amount;

static void writeState(XmlNode state, const DKarta_Ceny &sums, const BankSource &source)
{
    XmlNode node = state.add("Ceny");
    if (source.methods().Nakladova) {
        node.add("VecnaHodnota", amount(sums.VecnaHodnota));
        node.add("ReprodukcniHodnota", amount(sums.ReprodukcniHodnota));
        node.add("ReprodukcniHodnotaProPojisteni", amount(sums.ReprodukcniHodnota));
        node.add("ReprodukcniHodnotaHlavniStavby", amount(0));
    }
    if (source.usesComparison())
        node.add("PorovnavaciHodnota", amount(sums.PorovnavaciHodnota));
    if (source.usesIncome())
        node.add("VynosovaHodnota", amount(sums.VynosovaHodnota));
}

void writePrices(XmlNode document, const BankSource &source)
{
    const bool withFuture = source.valuation.metodika.CenaSB;
    XmlNode node = document.add("Ceny");
    writeState(node.add("StavajiciStav"), source.currentSums, source);
    if (withFuture)
        writeState(node.add("BudouciStav"), source.futureSums, source);
    node.add("ObvyklaCenaStavajici", amount(source.currentSums.Cena));
    if (withFuture)
        node.add("ObvyklaCenaBudouci", amount(source.futureSums.Cena));
    node.add("ZduvodneniObvyklaCena");
    node.add("ProdejnostNemovitosti", "0");
}
