// Gives a test a home of its own with a folder for downloads, which goes with it.
#pragma once

#include <QDir>
#include <QTemporaryDir>

class OwnHome : public QTemporaryDir {
public:
    OwnHome()
    {
        QDir(path()).mkdir("Downloads");
        qputenv("HOME", path().toLocal8Bit());
    }
    ~OwnHome() { qputenv("HOME", before); }

private:
    const QByteArray before = qgetenv("HOME");
};
