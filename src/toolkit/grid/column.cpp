#include "toolkit/grid/column.h"

void showChoice(const ComboItems &choices, Cell &cell)
{
    if (!cell.isNumber())
        return;
    const qint64 code = cell.value.toLongLong();
    cell = QString();
    for (const ComboItem &choice : choices)
        if (choice.id == code) {
            cell = choice.text;
            return;
        }
}
