#include "datacard/progress.h"

static Method currentMethod(const DKartaBase &card)
{
    DKarta_Ceny ceny = card.CenyRekap; // asking for its methods may change it
    return ceny.GetFinalMethods(card.DK_Typ).current;
}

static bool countsAsFinished(const DKarta_Ceny &ceny)
{
    return ceny.SB_vypocet == DKarta_Ceny::ByCompletion ? ceny.Dokonceno == 100 : ceny.Naklady_na_dokonceni == 0;
}

QString progressProblem(const DKartaBase &card)
{
    const DKarta_Ceny &ceny = card.CenyRekap;
    if (ceny.SB_stav != DKarta_Ceny::BothStates || ceny.Necenotvorna)
        return {};
    const Method method = currentMethod(card);
    const double value = ceny.valueBy(method);
    const bool isByCompletion = ceny.SB_vypocet == DKarta_Ceny::ByCompletion;
    if (value == 0 || method == Method::Cost)
        return {};
    if (!ceny.fitsProgress(value))
        return isByCompletion ? "Dokončeno musí být mezi 0 a 100 %. Do té doby nemá nemovitost současnou cenu."
                              : "Náklady na dokončení převyšují hodnotu po dokončení. Dokud se neopraví, nemá "
                                "nemovitost současnou cenu.";
    if (countsAsFinished(ceny))
        return QString("V současné ceně se stavba počítá jako dokončená, protože %1.")
            .arg(isByCompletion ? "není zadaná rozestavěnost" : "nejsou zadané náklady na dokončení");
    if (isByCompletion && card.DK_Typ == CardType::BuildingOnParcel && ceny.landWithin(method) == 0)
        return "Chybí směrná cena pozemku. V současné ceně se proto pozemek snižuje spolu s rozestavěnou stavbou.";
    return {};
}

bool isPricedAsFinished(const DKartaBase &card)
{
    const DKarta_Ceny &ceny = card.CenyRekap;
    return ceny.SB_stav == DKarta_Ceny::BothStates && !countsAsFinished(ceny) && currentMethod(card) == Method::Cost;
}
