// The sections of the bank's document in their order. Each adds its elements to the document's root.
#pragma once

#include "server/bank/source.h"
#include "server/bank/values.h"

struct ReportAuthor;

// Who values, under his number at the bank.
void writeValuerNames(XmlNode document, const ReportAuthor &author);
// "Objednatel" and "Zhotovitel"
void writeClientAndValuer(XmlNode document, const BankSource &source, const ReportAuthor &author);

void writeFindings(XmlNode document, const BankSource &source);    // "Nalez"
void writePosition(XmlNode document, const BankSource &source);    // "Poloha"
void writeRisks(XmlNode document, const BankSource &source);       // "Rizika"
void writeCostValue(XmlNode document, const BankSource &source);   // "VecnaHodnota"
void writeIncomeValue(XmlNode document, const BankSource &source); // "VynosovaHodnota"
void writeComparison(XmlNode document, const BankSource &source);  // "PorovnavaciHodnota"
void writePrices(XmlNode document, const BankSource &source);      // "Ceny"
void writeSheets(XmlNode document, const BankSource &source);      // "IdentifikaceNemovitosti"
void writePhotographs(XmlNode document, const BankSource &source); // "Foto1" and "Foto2"
