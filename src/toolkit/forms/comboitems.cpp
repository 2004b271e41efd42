#include "toolkit/forms/comboitems.h"

ComboItems::ComboItems(CodeTable table)
{
    for (const IdText &entry : table)
        append({entry.id, entry.text});
}

ComboItems::ComboItems(const QStringList &texts)
{
    for (const QString &text : texts)
        append({size(), text});
}

ComboItems ComboItems::numbers(qint64 first, qint64 last)
{
    ComboItems items;
    for (qint64 number = first; number <= last; ++number)
        items.append({number, QString::number(number)});
    return items;
}
