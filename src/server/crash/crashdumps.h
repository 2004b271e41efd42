// The dumps that the program leaves when it crashes, and their way to its maker.
#pragma once

#include "foundation/net/watch.h"

#include <QStringList>

class QDateTime;

// From now on a crash leaves a dump in the user's folder "CrashDumps".
void leaveCrashDumps();
// Those of earlier runs, with their whole paths.
QStringList findCrashDumps();

// Where the user's comment on them waits until they are sent or deleted.
QString crashCommentPath(const QStringList &dumps);

// "Dump_00007_2024-03-05_09-04-03.zip", by the user's number at the program's server.
QString crashPackageName(const QDateTime &time);
// Packs the dumps, the user's comment and the description of his computer; an empty text gets no file.
bool packCrashDumps(const QString &package, const QStringList &dumps, const QString &comment, const QString &computer,
                    QString *error = nullptr);
// 1 when the program's server has the package, -1 when it can't be reached, -2 when the transfer failed.
int UploadCrashDump(const QString &package, const TransferWatch &watch = {});
