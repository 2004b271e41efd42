// What is left of a program that crashes.
#pragma once

#include <QString>

namespace platform {

// From now on a crash appends a dump to this file, in an existing folder: the heading, which functions the thread was in,
// and where the program's parts lie in memory, but nothing that is in it. tools/read-crash-dump tells the names of the functions.
void leaveCrashDump(const QString &path, const QString &heading);

} // namespace platform
