#include "foundation/folders.h"

#include "foundation/files.h"

Folders &folders()
{
    static Folders instance;
    return instance;
}

QString programData(const QString &relative)
{
    return MakeAbsolutePath("BIN/DATA/" + relative);
}
