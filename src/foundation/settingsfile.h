// Settings of the program itself, each a record with a file of its own.
#pragma once

#include "foundation/record.h"

// Where settings are read for a user whose shared settings lie in that folder. What it lacks, the whole office may have in
// the folder CFG beside the program.
QString sharedSettingsPath(const QString &folder, const QString &name);

// Tells the user that a file can't be read, so that its settings are missing.
void reportDamagedSettings(const QString &path);

// As loadOwnFile. A damaged file is told, and copied aside before it is next written over.
template <Record R> void loadSettings(R &settings, const QString &path)
{
    if (loadOwnFile(settings, path) == FileForeign)
        reportDamagedSettings(path);
}

// Takes over what others have changed between the two states of a record, unless it was changed here, too. Lists keep the
// new items of both. A record in which one value was changed to two others stays as it is here: of two people, for
// instance, nobody wants a mixture.
void takeOthersChanges(const RecordType &type, void *own, const void *before, const void *present);

// Writes settings that colleagues may have changed since they were read as they were before: only the own change replaces
// theirs. When that fails, the user is told and the result is false.
template <Record R> bool saveOwnChanges(R &settings, const R &before, const QString &path)
{
    if (R present; settings.changed && loadOwnFile(present, path) == FileOk)
        takeOthersChanges(recordType<R>(), &settings, &before, &present);
    return saveIfChanged(settings, path);
}
