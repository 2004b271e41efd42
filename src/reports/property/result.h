// The result of a property: the values of its methods side by side, and the way from the deciding one to the price.
#pragma once

#include "reports/property/blocks.h"

namespace propertyreport {

inline constexpr char sameInFuture[] = "Budoucí stav je shodný se současným.";

// What a card gives for one state.
struct Outcome {
    Outcome(const DKartaBase &card, bool future, const PosudekMetodika &metodika);

    Method method = Method::None; // none also where the deciding one has given nothing
    QString priceName;            // "Tržní hodnota"
    double whole = 0;             // of the whole property, unrounded
    double price = 0;             // of the valued share, rounded
};

// "Porovnávací hodnota"
QString valueName(Method method);
// What the whole is multiplied by: "1/2 × (1 − 15 %)". Empty where it isn't.
QString shareFactor(const DKarta_Ceny &ceny);

// Of the state that the card stands for.
void writeResult(const CardChapter &chapter);
// Of a current card that speaks for the future as well.
void writeFutureResult(const CardChapter &chapter);
// Of a property without a card.
void writeMissingResult(Report &report, const QString &name);
void logMissingResult(Report &report, const QString &name);

} // namespace propertyreport
