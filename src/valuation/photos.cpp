#include "valuation/photos.h"

#include "foundation/files.h"

std::span<const Field> FotoDoc1::fields()
{
    static constexpr Field table[] = {
        field<&FotoDoc1::idx>("idx"),
        field<&FotoDoc1::text>("text"),
        field<&FotoDoc1::arch_fname>("arch_fname", {.fileName = true}),
        field<&FotoDoc1::foto_fname>("foto_fname", {.fileName = true}),
        field<&FotoDoc1::mark_fname>("mark_fname", {.fileName = true}),
    };
    return table;
}

QString FotoDoc1::GetImagePath(const QString &folder) const
{
    for (const QString &name : {*mark_fname, *foto_fname}) {
        const QString path = existingPath(folder + '/' + name);
        if (!name.isEmpty() && FileExists(path))
            return path;
    }
    return {};
}

std::span<const Field> FotoDoc::fields()
{
    static constexpr Field table[] = {
        field<&FotoDoc::FotoSeznam>("FotoSeznam"),
        inMemory<&FotoDoc::changed>(),
    };
    return table;
}

quint32 FotoDoc::GetNextNumber() const
{
    quint32 next = 0;
    for (const FotoDoc1 &photo : FotoSeznam)
        next = std::max(next, photo.idx + 1);
    return next;
}
