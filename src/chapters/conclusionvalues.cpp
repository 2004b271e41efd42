#include "chapters/conclusionvalues.h"

#include "datacard/recapitulation.h"

ConclusionValues conclusionValues(const DKarta_Ceny &totals, const PosudekMetodika &metodika, bool future)
{
    const quint32 kindOfPrice = (future ? metodika.budouci : metodika.soucasna).Cena_typ;
    ConclusionValues values{.priceName = codeText(MetodikaCena::Cena_typTable, int(kindOfPrice)),
                            .price = RoundPrice(totals.Cena, metodika.zaokrouhlovani)};

    const MetodikaCena &methods = metodika.soucasna; // for both states
    if (methods.Nakladova) {
        values.buildingsCost = totals.VecnaHodnota;
        values.buildingsReproduction = totals.ReprodukcniHodnota;
        values.landCost = totals.NakladovaParcelaHodnota;
    }
    if (methods.Porovnavaci || methods.Porovnavaci_poz)
        values.comparative = totals.PorovnavaciHodnota;
    if (methods.Vynosova || methods.Vynosova_poz)
        values.income = totals.VynosovaHodnota;
    return values;
}
