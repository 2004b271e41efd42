#include "foundation/folders.h"

#include "foundation/files.h"

Folders &folders()
{
    static Folders instance;
    return instance;
}

QString ownFile(const QString &name)
{
    return folders().own.isEmpty() ? QString() : folders().own + '/' + name;
}

QString programData(const QString &relative)
{
    return MakeAbsolutePath("BIN/DATA/" + relative);
}
