#include "server/bank/bankdocument.h"

#include "server/bank/sections.h"
#include "valuation/banks.h"
#include "valuation/head.h"
#include "valuation/locality.h"
#include "valuation/methodology.h"
#include "valuation/sources.h"

#include <QCoreApplication>

namespace {

// The bank's codes.
enum ValuationType { PresentState = 1, NewBuilding, Reconstruction };
constexpr IdText valuationTypes[] = {{PresentState, "Ocenění stávajícího stavu"},
                                     {NewBuilding, "Ocenění novostavby ve výstavbě"},
                                     {Reconstruction, "Ocenění stavby v probíhající rekonstrukci"}};

ValuationType typeOf(const BankSource &source)
{
    if (!source.valuation.metodika->CenaSB)
        return PresentState;
    const DKartaBase *card = source.mainCard, *future = source.mainFutureCard;
    const bool describesBothStates = card && card->CenyRekap.SB_stav == DKarta_Ceny::BothStates;
    const bool buildsOnLand = card && card->as<DKartaParcela>() && future && future->as<DKartaStavba>();
    return describesBothStates || buildsOnLand ? NewBuilding : Reconstruction;
}

void writeOrder(XmlNode document, const BankSource &source)
{
    const PosudekHead &head = *source.valuation.head;
    const ValuationType type = typeOf(source);
    document.add("CisloOdhadu", QString::number(head.cislo1));
    document.add("PredmetOceneni", QString::number(source.valuation.bankaCS->PredmetKod));
    document.add("PredmetOceneniTxt", source.valuation.bankaCS->PredmetText);
    document.add("TypOceneni", QString::number(type));
    document.add("TypOceneniTxt", codeText(valuationTypes, type));
    document.add("TypOdhadu", "1");
    document.add("UcelOceneni", head.UcelKod == PosudekHead::otherPurpose ? *head.UcelJiny : *head.Ucel);
    document.add("UcelUveru", "16");
}

void writeDates(XmlNode document, const PosudekData &valuation)
{
    document.add("DatumVyhotoveni", bank::date(valuation.head->zpracovano));
    document.add("PodleStavuKeDni", bank::date(valuation.head->ke_dni));
    bank::addIfSet(document, "DatumProhlidky", valuation.mistopis->prohlidka_datum);
    bank::addIfSet(document, "DatumPrevzetiPodkladu", valuation.podklady->prevzato_dne);
    bank::addIfSet(document, "DatumObjednavky", valuation.head->banka_objednavka_dne);
}

} // namespace

bool writeBankDocument(const PosudekData &valuation, const CardLists &cards, const Analyzy &analyses,
                       const QString &path, QString *error, const ReportAuthor &author)
{
    const BankSource source(valuation, cards, analyses);
    XmlDocument file;
    XmlNode document = file.createRoot("Odhad");
    document.add("XSDVersion", "2.1.17");
    document.add("NXPVersion", QCoreApplication::applicationVersion());
    writeValuerNames(document, author);
    writeOrder(document, source);
    writeDates(document, valuation);
    writeClientAndValuer(document, source, author);
    writeFindings(document, source);
    writePosition(document, source);
    writeRisks(document, source);
    if (source.methods().Nakladova)
        writeCostValue(document, source);
    if (source.usesIncome())
        writeIncomeValue(document, source);
    if (source.usesComparison())
        writeComparison(document, source);
    writePrices(document, source);
    writeSheets(document, source);
    writePhotographs(document, source);
    return file.save(path, error);
}
