// Folders that count only as a whole, such as a valuation. One that is still being written has the name of an unfinished
// file, so nobody takes a part of it for the whole, and what a killed program leaves of it is removed like such a file.
#pragma once

#include <QStringList>

#include <functional>

// Works on the folder before it gets its name: 0, or the system's error code, which ends the whole. ECANCELED stands for
// a failure that the user was told.
using FolderStep = std::function<int(const QString &folder)>;

// Each gives 0 or an error code; nothing has then changed. The target must not exist: nothing is ever merged.
int makeWholeFolder(const QString &target, const FolderStep &fill);
// The files keep their times. What some of its links lead to may be left out.
int copyWholeFolder(const QString &source, const QString &target, const FolderStep &complete,
                    const QStringList &leftOut = {});

struct FolderMove {
    int error = 0;
    QString stays; // what could not be removed: the whole copy after an error, otherwise a rest of the source
};
// Also to another disk, if it may be copied there. The step follows what was moved, or completes the copy.
FolderMove moveWholeFolder(const QString &source, const QString &target, const FolderStep &complete,
                           const std::function<bool()> &mayCopy = {});
