// Gives a test settings of its own, which begin empty and go with it.
#pragma once

#include <QSettings>
#include <QStandardPaths>
#include <QTemporaryDir>

class OwnSettings {
public:
    OwnSettings() { keepIn(folder.path()); }
    ~OwnSettings() { keepIn(QStandardPaths::writableLocation(QStandardPaths::GenericConfigLocation)); }

private:
    static void keepIn(const QString &path) { QSettings::setPath(QSettings::NativeFormat, QSettings::UserScope, path); }

    QTemporaryDir folder;
};
