#include "chapters/conclusionvalues.h"

#include "datacard/store/subjectsums.h"

ConclusionValues conclusionValues(const SubjectSums &sums, const PosudekMetodika &metodika, bool future)
{
    const DKarta_Ceny &totals = sums.prices;
    const quint32 kindOfPrice = (future ? metodika.budouci : metodika.soucasna).Cena_typ;
    ConclusionValues values{.priceName = codeText(MetodikaCena::Cena_typTable, int(kindOfPrice)),
                            .price = RoundPrice(totals.Cena, metodika.zaokrouhlovani)};
    if (sums.pricesUnfinishedAsFinished)
        values.remark = "rozestavěné stavby se počítají jako dokončené";
    if (sums.withoutValue)
        values.omission =
            QString("bez nemovitostí, jejichž hodnota nebyla stanovena (počet: %1)").arg(sums.withoutValue);
    if (sums.withoutMethod)
        values.advice = QString("Hodnotu neurčuje žádná povolená metoda (počet: %1), viz Ocenění - Metodika")
                            .arg(sums.withoutMethod);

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
