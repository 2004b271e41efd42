#include "datacard/progress.h"

#include "datacard/cardparts.h"

Method finalMethod(const DKartaBase &card, bool future)
{
    DKarta_Ceny ceny = card.CenyRekap; // asking for its methods may change it
    const FinalMethods methods = ceny.GetFinalMethods(card.DK_Typ);
    return future ? methods.future : methods.current;
}

bool hasPrice(const DKartaBase &card, bool future)
{
    const Method method = finalMethod(card, future);
    const double value = card.CenyRekap.valueBy(method);
    const bool isDerived = !future && method != Method::Cost;
    return !card.CenyRekap.Necenotvorna && value != 0 && (!isDerived || card.CenyRekap.fitsProgress(value));
}

static QString missingProgress(const DKartaBase &card)
{
    const auto *construction = findPart<DKarta_Provedeni>(card);
    if (card.CenyRekap.SB_vypocet == DKarta_Ceny::ByCostsToComplete)
        return "nejsou zadané náklady na dokončení";
    return construction && construction->isUnfinished() ? "má dokončeno 100 %" : "není zadaná rozestavěnost";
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
    const Method method = finalMethod(card, false);
    const double value = ceny.valueBy(method);
    const bool isByCompletion = ceny.SB_vypocet == DKarta_Ceny::ByCompletion;
    if (value == 0 || method == Method::Cost)
        return {};
    if (!ceny.fitsProgress(value))
        return isByCompletion ? "Dokončeno musí být mezi 0 a 100 %. Do té doby nemá nemovitost současnou cenu."
                              : "Náklady na dokončení převyšují hodnotu po dokončení. Dokud se neopraví, nemá "
                                "nemovitost současnou cenu.";
    if (countsAsFinished(ceny))
        return QString("V současné ceně se stavba počítá jako dokončená, protože %1.").arg(missingProgress(card));
    if (isByCompletion && ceny.landWithin(method) > value)
        return "Pozemek má podle směrné ceny větší hodnotu než celá nemovitost po dokončení. Současná cena proto "
               "převyšuje budoucí.";
    if (isByCompletion && card.DK_Typ == CardType::BuildingOnParcel && ceny.landWithin(method) == 0)
        return "Chybí směrná cena pozemku. V současné ceně se proto pozemek snižuje spolu s rozestavěnou stavbou.";
    return {};
}

bool hasProgressForInformation(const DKartaBase &card)
{
    const auto *construction = findPart<DKarta_Provedeni>(card);
    return card.CenyRekap.SB_stav != DKarta_Ceny::BothStates && construction && construction->isUnfinished()
           && (construction->Dokonceno != 100 || construction->Naklady != 0);
}

bool isPricedAsFinished(const DKartaBase &card)
{
    const DKarta_Ceny &ceny = card.CenyRekap;
    return ceny.SB_stav == DKarta_Ceny::BothStates && !countsAsFinished(ceny)
           && finalMethod(card, false) == Method::Cost;
}
