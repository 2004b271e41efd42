// A folder on another disk than the system's temporary ones: a rename doesn't get there.
#pragma once

#include <QDir>
#include <QStorageInfo>
#include <QTemporaryDir>

class OtherDisk : public QTemporaryDir {
public:
    OtherDisk()
        : QTemporaryDir("/dev/shm/merix-XXXXXX")
    {
    }
    bool isOther() const { return isValid() && QStorageInfo(path()) != QStorageInfo(QDir::tempPath()); }
};
