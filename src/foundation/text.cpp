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

// A collator may not be shared between threads.
static const QCollator &czechOrder()
{
    thread_local const QCollator collator{QLocale(QLocale::Czech, QLocale::Czechia)};
    return collator;
}

int compareNames(const QString &a, const QString &b)
{
    return czechOrder().compare(a, b);
}

QCollatorSortKey nameSortKey(const QString &name)
{
    return czechOrder().sortKey(name);
}
