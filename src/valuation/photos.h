// Photographs with their captions. Each list has a file of its own in the folder of its pictures.
#pragma once

#include "foundation/record.h"

struct FotoDoc1 {
    static constexpr const char *element = "Foto";
    static std::span<const Field> fields();

    quint32 idx = 0; // its number within the list
    Text<50> text;
    Text<100> arch_fname; // the untouched original, in the archive folder
    Text<50> foto_fname;
    Text<50> mark_fname; // a copy with drawn marks, if there is one

    // The picture to show, the one with marks before the plain one; empty when neither exists.
    QString GetImagePath(const QString &folder) const;
};

struct FotoDoc {
    static constexpr const char *element = "FotoDoc";
    static std::span<const Field> fields();

    std::vector<FotoDoc1> FotoSeznam;

    bool changed = false;

    // The number for a new photograph.
    quint32 GetNextNumber() const;
};
