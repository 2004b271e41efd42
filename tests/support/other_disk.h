// A folder on another disk than the system's temporary ones: a rename doesn't get there.
#pragma once

#include <QDir>
#include <QStorageInfo>
#include <QTemporaryDir>

#include <filesystem>

class OtherDisk : public QTemporaryDir {
public:
    OtherDisk()
        : QTemporaryDir("/dev/shm/merix-XXXXXX")
    {
    }
    // Qt leaves files with names in no character set.
    ~OtherDisk() { std::filesystem::remove_all(path().toStdString()); }
    bool isOther() const { return isValid() && QStorageInfo(path()) != QStorageInfo(QDir::tempPath()); }
};
