// The blocks of a property's chapter that come from its data card. Each prints what the card's editor shows, so not what
// was typed behind a switch that is off now, and nothing where the kind of card hasn't got it.
#pragma once

#include "datacard/card.h"
#include "reports/report.h"

namespace propertyreport {

inline constexpr char futureTitle[] = "Budoucí stav";

struct CardChapter {
    Report &report;
    const PosudekData &valuation;
    const DKartaBase &card;
    QString name; // of the property, for the log

    // Begins a block; those of a future card tell that they are.
    void begin(const QString &title) const { report.subheading(card.isFuture() ? title + " – budoucí stav" : title); }
    // Whether the method is available and has given something.
    bool shows(Method method, double value) const { return card.CenyRekap.uses(method, card.DK_Typ) && value != 0; }
};

void writeDescription(const CardChapter &chapter);
// The printed facts of the register's building that it gives otherwise now: "Počet podlaží 3 (dnes 2)".
QStringList outdatedFacts(const CUZK_RUIAN_Stavba &printed, CUZK_RUIAN_Stavba today);
void writeEnergy(Report &report, const DKarta_PENB &energy);
void writeAccessories(const CardChapter &chapter);

void writeEnclosedSpace(const CardChapter &chapter);
void writeAreas(const CardChapter &chapter);

void writeCostValue(const CardChapter &chapter);
void writeLandCostValue(const CardChapter &chapter);
void writeComparativeValue(const CardChapter &chapter);
void writeIncomeValue(const CardChapter &chapter);

} // namespace propertyreport
