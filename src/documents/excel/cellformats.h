// The formats of a workbook's cells, known by their numbers, and the variants of them that written cells need.
#pragma once

#include "documents/package/package.h"

#include <map>

class CellFormats {
public:
    enum Variant {
        Bold,   // in a bold copy of its font
        Quoted, // a text stays one even when somebody edits it
    };

    // The formats in that part of the package.
    CellFormats(Package &package, const QString &part);

    // A copy of the format that is of that kind; each copy is made once.
    int variant(int format, Variant variant);

private:
    int derive(int format, Variant variant);

    Package &package;
    QString part;
    std::map<std::pair<int, Variant>, int> variants;
};
