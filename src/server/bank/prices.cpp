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
    const DKarta_Ceny current = source.sums(), future = withFuture ? source.sums(true) : DKarta_Ceny();

    XmlNode node = document.add("Ceny");
    writeState(node.add("StavajiciStav"), current, source);
    if (withFuture)
        writeState(node.add("BudouciStav"), future, source);
    node.add("ObvyklaCenaStavajici", amount(current.Cena));
    if (withFuture)
        node.add("ObvyklaCenaBudouci", amount(future.Cena));
    node.add("ZduvodneniObvyklaCena");
    node.add("ProdejnostNemovitosti", "0");
}
