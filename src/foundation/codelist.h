// Code lists of public registers: codes with names, short names and validity, looked up by the registers' own rules.
#pragma once

#include "foundation/date.h"

#include <span>

struct CodeRow {
    quint32 code;
    quint32 group; // as its list means it, 0 in lists without groups
    const char *name;
    const char *shortName;
    DateDMY from;
    DateDMY until; // not set: still valid

    bool isValid() const { return !until.isSet(); }
};

class CodeList {
public:
    constexpr explicit CodeList(std::span<const CodeRow> rows)
        : table(rows)
    {
    }
    std::span<const CodeRow> rows() const { return table; }

    // The first row with that code, or null.
    const CodeRow *find(quint32 code) const;
    // Empty for a code that isn't listed.
    QString name(quint32 code) const;
    QString shortName(quint32 code) const;

    // The code of a name: the first valid row that has it, otherwise the last expired one, otherwise 0. The case of the
    // letters A to Z plays no part.
    quint32 codeOf(const char *name) const { return codeBy(&CodeRow::name, name); }
    quint32 codeOfShort(const char *shortName) const { return codeBy(&CodeRow::shortName, shortName); }

private:
    quint32 codeBy(const char *CodeRow::*column, const char *text) const;

    std::span<const CodeRow> table;
};
