// Reads what people type into boxes and cells. Blanks are ignored and a comma counts as decimal separator. What
// follows a number is ignored, too, as in "2500,-" or "80 Kč", unless it has further digits or is a second
// separator: "1.500,50" and "1.500,-" hardly mean one and a half. Nor may it begin with an operator: "120+" is a
// calculation that isn't finished. An empty text is zero, or no date.
#pragma once

#include <QString>
#include <QVariant>

#include <limits>
#include <optional>

struct Typed {
    QVariant value;  // in the form of toolkit/forms/fieldvalue.h; invalid when the text can't be read
    QString problem; // why not, for the user
};

// The least and the greatest number that a field takes.
struct WholeRange {
    qint64 lowest = std::numeric_limits<qint64>::min();
    qint64 highest = std::numeric_limits<qint64>::max();
};

QString withoutBlanks(const QString &text);

Typed typedReal(const QString &text, std::optional<WholeRange> range = {});
Typed typedWhole(const QString &text, WholeRange range);
// The year may have two digits. Where it is left out, it is that of the date before, or else the present one.
Typed typedDate(const QString &text, const QVariant &before, int lastYear = 9999);
