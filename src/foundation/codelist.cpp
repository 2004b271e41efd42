#include "foundation/codelist.h"

#include <algorithm>

static char folded(char c)
{
    return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c;
}

int compareRegisterNames(const char *a, const char *b)
{
    for (; folded(*a) == folded(*b); ++a, ++b)
        if (!*a)
            return 0;
    return folded(*a) < folded(*b) ? -1 : 1;
}

bool sameName(const char *a, const char *b)
{
    return compareRegisterNames(a, b) == 0;
}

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
    quint32 expired = 0;
    for (const CodeRow &row : table) {
        if (!sameName(row.*column, text))
            continue;
        if (row.isValid())
            return row.code;
        expired = row.code;
    }
    return expired;
}
