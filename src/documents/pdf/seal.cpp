#include "documents/pdf/seal.h"

#include "foundation/files.h"

#include <QCryptographicHash>

// A comment before the last lines, where it moves nothing that the file's tables count by.
static constexpr char mark[] = "%MerixCORE ", end[] = "startxref";

static QByteArray sealOf(QByteArrayView before, QByteArrayView after)
{
    QCryptographicHash sum(QCryptographicHash::Sha256);
    sum.addData(before);
    sum.addData(after);
    return mark + sum.result().toHex() + '\n';
}

bool sealPdf(const QString &path)
{
    QByteArray document;
    if (ReadFileBytes(path, document) != 0)
        return false;
    const qsizetype place = document.lastIndexOf(end);
    if (place <= 0 || document.at(place - 1) != '\n')
        return false;
    const QByteArrayView whole = document;
    return writeFileSafely(path, document.insert(place, sealOf(whole.first(place), whole.sliced(place))));
}

bool isPdfChangedElsewhere(const QString &path)
{
    if (!FileExists(path))
        return false;
    static const qsizetype length = sealOf({}, {}).size();
    QByteArray document;
    if (ReadFileBytes(path, document) != 0)
        return true;
    const QByteArrayView whole = document;
    const qsizetype next = whole.lastIndexOf(end), place = next - length;
    return place <= 0 || whole.sliced(place, length) != sealOf(whole.first(place), whole.sliced(next));
}
