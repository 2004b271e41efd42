// New versions of the program, as the maker's server has them in "/UPDATE/<channel>/":
//
//     ver.txt                       1.53.410
//     MerixCORE_setup.deb
//     MerixCORE_setup.release       channel=3
//                                   version=1.53.410
//                                   architecture=x86_64
//                                   sha256=... (of the set-up)
//     MerixCORE_setup.release.sig   its signature by the maker's Ed25519 key
//     MerixCORE_setup.manifest      the same without the channel, signed too, for earlier programs
//
// Each function opens a connection of its own and belongs into a job or a thread. They return -1 without a connection, -2
// when a later step fails, and then tell people why.
#pragma once

#include "foundation/net/watch.h"

#include <QString>
#include <QVersionNumber>

enum ServerAnswer { NoConnection = -1, NotRead = -2, UpToDate = 0, HasUpdate = 1, Downloaded = 1 };

QVersionNumber runningVersion();

// Whether the server has another version than the running one. A lower one counts, too: so the maker takes one back.
int CheckForUpdate(QVersionNumber &offered, const TransferWatch &watch = {}, QString *error = nullptr);

// Why this copy of the program can take no set-up at all; empty when it can.
QString obstacleToUpdates();

// A set-up that was found to be the maker's, with his promise and its signature.
struct DownloadedSetup {
    QString path;
    QByteArray release, signature;
    QByteArray sha256;
    QVersionNumber version;

    bool isUnchanged() const;
};

// Fetches the set-up of the version that the user has agreed to into his folder for downloads. One that is not signed by
// the maker, for another channel, version or computer, or damaged gives -2 and leaves no file.
int DownloadUpdateSetup(const QVersionNumber &agreed, DownloadedSetup &setup, const TransferWatch &watch,
                        QString *error);

// Fetches one of the files in "/UPDATE/" that all channels share into the folder; path is then the local file's.
int DownloadServerFile(const QString &name, const QString &folder, QString &path, const TransferWatch &watch,
                       QString *error);
