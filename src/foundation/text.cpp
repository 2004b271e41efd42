#include "foundation/text.h"

#include <QCollator>

QString cutText(const QString &text, qsizetype units)
{
    if (text.size() <= units)
        return text;
    if (units > 0 && text.at(units - 1).isHighSurrogate())
        --units;
    return text.left(units);
}

int compareNames(const QString &a, const QString &b)
{
    // A collator may not be shared between threads.
    thread_local const QCollator collator{QLocale(QLocale::Czech, QLocale::Czechia)};
    return collator.compare(a, b);
}
