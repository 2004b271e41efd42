// Unpacks an archive into a folder that may hold other files.
//
//     ZipReader archive;
//     if (archive.open(path, &error) && unpackInto(folder, archive, &error)) ...
#pragma once

#include "foundation/zip.h"

#include <functional>

// Puts the archive's files into the folder, in place of those of the same names, and returns how many they were; letter
// case plays no part. An archive that is damaged, needs another password or would reach out of the folder changes nothing.
// Whoever wants only some entries, or wants them under other names, is asked for each before anything is written: an
// empty name leaves it out. Those of folders end with "/". On failure error tells people why.
std::optional<int> unpackInto(const QString &folder, const ZipReader &archive, QString *error,
                              const std::function<QString(const QString &name)> &newName = {});
