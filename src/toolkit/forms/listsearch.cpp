#include "toolkit/forms/listsearch.h"

#include <QKeyEvent>

static constexpr int longestPause = 1000; // ms; who looks for the next letter is still typing

static QString withoutAccentsAndBlanks(const QString &text)
{
    return text.normalized(QString::NormalizationForm_D).removeIf([](QChar c) { return c.isMark() || c.isSpace(); });
}

bool ListSearch::add(const QKeyEvent &key)
{
    const auto command = key.modifiers() & (Qt::ControlModifier | Qt::AltModifier | Qt::MetaModifier);
    const bool isAltGr = command == (Qt::ControlModifier | Qt::AltModifier);
    if (key.text().isEmpty() || !key.text().front().isPrint() || (command && !isAltGr))
        return false;
    if (!sinceKey.isValid() || sinceKey.hasExpired(longestPause))
        typed.clear();
    if (typed.isEmpty() && key.text().front().isSpace())
        return false;
    typed += key.text();
    sinceKey.start();
    return true;
}

// Those that begin exactly so first.
static QList<int> rowsBeginningWith(const QString &beginning, const QStringList &items)
{
    QList<int> same, similar;
    for (int row = 0; row < items.size(); ++row) {
        const QString text = items[row].simplified();
        if (text.startsWith(beginning, Qt::CaseInsensitive))
            same += row;
        else if (withoutAccentsAndBlanks(text).startsWith(withoutAccentsAndBlanks(beginning), Qt::CaseInsensitive))
            similar += row;
    }
    return same + similar;
}

int ListSearch::find(const QStringList &items, int current) const
{
    const QString letter = typed.left(1);
    const bool isOneLetter = typed.count(letter, Qt::CaseInsensitive) == typed.size();
    // "3" means 3.NP, and not the next one, 30.NP, where that is chosen already.
    const bool isWhole = typed.size() > 1 || letter.front().isDigit();
    if (const QList<int> rows = rowsBeginningWith(typed, items); !rows.isEmpty() && isWhole)
        return rows.first();
    const QList<int> rows = isOneLetter ? rowsBeginningWith(letter, items) : QList<int>();
    return rows.isEmpty() ? current : rows[(rows.indexOf(current) + 1) % rows.size()];
}
