#include "documents/pdf/seal.h"

#include "foundation/files.h"

#include <QCryptographicHash>

// A comment before the last lines, where it moves nothing that the file's tables count by.
static constexpr char mark[] = "%MerixCORE ", end[] = "startxref";

// Former versions of the program sealed nothing, and colleagues may still have one. What LibreOffice has made of a Word
// document, in one go and without a signature, holds nothing that the document lacks.
static bool isPlainExport(const QByteArray &document)
{
    static constexpr char writer[] = "<feff005700720069007400650072>"; // "Writer" as the creator's name
    const auto has = [&](QByteArrayView text) { return document.contains(text); };
    return document.count(end) == 1 && (has(writer) || has(QByteArray(writer).toUpper())) && has("/DocChecksum")
           && !has(mark) && !has("/ByteRange") && !has("/ModDate");
}

static QByteArray sealOf(QByteArrayView before, QByteArrayView after)
{
    QCryptographicHash sum(QCryptographicHash::Sha256);
    sum.addData(before);
    sum.addData(after);
    return mark + sum.result().toHex() + '\n';
}

QByteArray sealedPdf(QByteArray document)
{
    const qsizetype place = document.lastIndexOf(end);
    if (place <= 0 || document.at(place - 1) != '\n')
        return document;
    const QByteArrayView whole = document;
    const QByteArray seal = sealOf(whole.first(place), whole.sliced(place));
    return document.insert(place, seal);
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
    const bool isSealed = place > 0 && whole.sliced(place, length) == sealOf(whole.first(place), whole.sliced(next));
    return !isSealed && !isPlainExport(document);
}
