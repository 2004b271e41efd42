#include "toolkit/grid/column.h"

Choices toChoices(CodeTable table)
{
    Choices choices;
    for (const IdText &entry : table)
        choices.push_back({entry.id, entry.text});
    return choices;
}

Choices toChoices(const QStringList &texts)
{
    Choices choices;
    for (const QString &text : texts)
        choices.push_back({qint64(choices.size()), text});
    return choices;
}

void showChoice(const Choices &choices, Cell &cell)
{
    if (!cell.isNumber())
        return;
    const qint64 code = cell.value.toLongLong();
    cell = QString();
    for (const Choice &choice : choices)
        if (choice.id == code) {
            cell = choice.text;
            return;
        }
}
