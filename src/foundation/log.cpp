#include "foundation/log.h"

#include "foundation/files.h"

#include <cstdio>

void TextLog::Write(const QString &text)
{
    const QString line = text + "\r\n";
    const QMutexLocker lock(&mutex);
    for (const QString &path : paths)
        if (!path.isEmpty())
            AppendUnicodeText(path, line);
    if (console)
        std::fputs(qUtf8Printable(line), stdout);
}
