#include "foundation/codelist.h"

#include <algorithm>

const CodeRow *CodeList::find(quint32 code) const
{
    const auto row = std::find_if(table.begin(), table.end(), [code](const CodeRow &row) { return row.code == code; });
    return row == table.end() ? nullptr : &*row;
}

QString CodeList::name(quint32 code) const
{
    const CodeRow *row = find(code);
    return row ? row->name : QString();
}

QString CodeList::shortName(quint32 code) const
{
    const CodeRow *row = find(code);
    return row ? row->shortName : QString();
}

quint32 CodeList::codeBy(const char *CodeRow::*column, const char *text) const
{
    constexpr int caseBit = 0x20;
    quint32 expired = 0;
    for (const CodeRow &row : table) {
        const char *name = row.*column;
        const bool beginsOtherwise = name && ((*name ^ *text) & ~caseBit) != 0; // as most do, which is quickly seen
        if (beginsOtherwise || qstricmp(name, text) != 0)
            continue;
        if (row.isValid())
            return row.code;
        expired = row.code;
    }
    return expired;
}
