#include "foundation/joined.h"

QString joined(const QStringList &parts, const QString &separator)
{
    QStringList filled = parts;
    filled.removeIf([](const QString &part) { return part.trimmed().isEmpty(); });
    return filled.join(separator);
}
